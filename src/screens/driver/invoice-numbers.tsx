import { StyleSheet, View } from "react-native";
import { T } from "../../ui/kit";
import { type FontSize, spacing } from "../../ui/theme/tokens";

interface InvoiceNumbersProps {
  numbers: readonly string[];
  label?: string;
  size?: FontSize;
}

/** To be compared with paper, so none is torn apart: in running text, a line may end at any hyphen. */
export function InvoiceNumbers({ numbers, label, size }: InvoiceNumbersProps) {
  const last = numbers.length - 1;
  return (
    <View style={styles.numbers}>
      {label && <T size={size}>{`${label}:`}</T>}
      {numbers.map((number, index) => (
        <T key={index} size={size} selectable style={styles.number}>
          {index < last ? `${number},` : number}
        </T>
      ))}
    </View>
  );
}

const styles = StyleSheet.create({
  numbers: { flexDirection: "row", flexWrap: "wrap", columnGap: spacing.xs },
  number: { maxWidth: "100%" },
});
