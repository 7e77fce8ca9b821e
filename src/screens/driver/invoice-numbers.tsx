import { StyleSheet, View } from "react-native";
import { foldDigits } from "../../i18n/numbers-in-order";
import { dotted } from "../../i18n/written";
import { AdaptedText, TextAsWritten } from "../../ui/kit";
import { useI18n } from "../../ui/theme/i18n";
import { type FontSize, spacing } from "../../ui/theme/tokens";

interface InvoiceNumbersProps {
  numbers: readonly string[];
  label?: string;
  size?: FontSize;
}

/**
 * Invoice numbers, each kept on one line, since the driver compares them with paper. In running text a line may end at
 * any hyphen.
 */
export function InvoiceNumbers({ numbers, label, size }: InvoiceNumbersProps) {
  const { isRTL } = useI18n();
  const last = numbers.length - 1;
  // Only where the page would turn "INV/R2/25" round, since the marks that prevent it are copied with the number.
  const shown = (number: string) => (isRTL ? dotted(number) : foldDigits(number));
  return (
    <View style={styles.numbers}>
      {label && <AdaptedText size={size}>{`${label}:`}</AdaptedText>}
      {numbers.map((number, index) => (
        <TextAsWritten key={index} size={size} selectable style={styles.number}>
          {index < last ? `${shown(number)},` : shown(number)}
        </TextAsWritten>
      ))}
    </View>
  );
}

const styles = StyleSheet.create({
  numbers: { flexDirection: "row", flexWrap: "wrap", columnGap: spacing.xs },
  number: { maxWidth: "100%" },
});
