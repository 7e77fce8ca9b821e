import { StyleSheet, View } from "react-native";
import { AdaptedText } from "../../ui/kit";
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
  const last = numbers.length - 1;
  return (
    <View style={styles.numbers}>
      {label && <AdaptedText size={size}>{`${label}:`}</AdaptedText>}
      {numbers.map((number, index) => (
        <AdaptedText key={index} size={size} selectable style={styles.number}>
          {index < last ? `${number},` : number}
        </AdaptedText>
      ))}
    </View>
  );
}

const styles = StyleSheet.create({
  numbers: { flexDirection: "row", flexWrap: "wrap", columnGap: spacing.xs },
  number: { maxWidth: "100%" },
});
