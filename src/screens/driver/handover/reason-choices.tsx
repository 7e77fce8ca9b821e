import { AdaptedText, Choice, layout, TapShield } from "../../../ui/kit";

interface ReasonChoicesProps<Reason extends string> {
  title: string;
  reasons: readonly Reason[];
  labelOf(reason: Reason): string;
  chosen: Reason | "";
  onChoose(reason: Reason | ""): void;
}

/**
 * Asks why a photo or signature is missing. Another tap on the chosen reason clears the choice, but not the second of
 * two quick taps.
 */
export function ReasonChoices<Reason extends string>(props: ReasonChoicesProps<Reason>) {
  const { title, reasons, labelOf, chosen, onChoose } = props;
  return (
    <TapShield topic={chosen} role="radiogroup" aria-label={title} style={layout.stack}>
      <AdaptedText size="sm" weight="600">
        {title}
      </AdaptedText>
      {reasons.map((reason) => (
        <Choice
          key={reason}
          label={labelOf(reason)}
          selected={reason === chosen}
          onPress={() => onChoose(reason === chosen ? "" : reason)}
        />
      ))}
    </TapShield>
  );
}
