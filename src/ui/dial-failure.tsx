import { AdaptedText, Opened, Spoken } from "./kit";
import { useT } from "./theme/i18n";

/** Shows the number to dial by hand, right below the button that could not open the phone's dialler. */
export function DialFailure({ number }: { number: string }) {
  const t = useT();
  return (
    <Opened>
      <Spoken urgent>
        <AdaptedText tone="danger">{t("driver.safety.dialFailed", { number })}</AdaptedText>
      </Spoken>
    </Opened>
  );
}
