import { Card, Field } from "../../ui/kit";

interface OdometerFieldProps {
  label: string;
  value: string;
  onChangeText(text: string): void;
}

export function OdometerField(props: OdometerFieldProps) {
  return (
    <Card>
      <Field {...props} maxLength={9} keyboardType="number-pad" />
    </Card>
  );
}
