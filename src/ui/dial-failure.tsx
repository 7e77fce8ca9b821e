import { AdaptedText, Opened, Spoken } from "./kit";
import { useT } from "./theme/i18n";

/** The number to dial by hand, right under the button whose call did not open the phone's dialler. */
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
