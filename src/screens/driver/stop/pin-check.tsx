import { hasPin } from "@tarvo/domain/delivery/geometry";
import { type StopSite } from "@tarvo/domain/delivery/trips";
import {
  AdaptedText,
  Button,
  LargeButton,
  layout,
  LinkButton,
  Question,
  Spoken,
  TapShield,
  useFooterRoom,
} from "../../../ui/kit";
import { useT } from "../../../ui/theme/i18n";
import { type PinAnswer } from "./arrival";

interface PinCheckProps {
  site: StopSite;
  busy: boolean;
  /** Whether the position just read at the door was too vague to correct the pin. */
  vague: boolean;
  onAnswer(answer: PinAnswer): void;
}

/** Asks a driver who has arrived whether the site is where the map has it. */
export function PinCheck({ site, busy, vague, onAnswer }: PinCheckProps) {
  const t = useT();
  useFooterRoom();
  return (
    <TapShield style={layout.stack}>
      <Question>
        <AdaptedText weight="700">{t("driver.stop.checkPin")}</AdaptedText>
      </Question>
      {vague && (
        <Spoken urgent>
          <AdaptedText tone="danger">{t("driver.stop.precisePin")}</AdaptedText>
        </Spoken>
      )}
      {hasPin(site) && (
        <LargeButton title={t("driver.stop.confirmPin")} busy={busy} onPress={() => onAnswer("confirm")} />
      )}
      <Button
        title={t("driver.stop.correctPin")}
        variant="secondary"
        disabled={busy}
        onPress={() => onAnswer("correct")}
      />
      <LinkButton title={t("driver.stop.skipPin")} disabled={busy} onPress={() => onAnswer(null)} />
    </TapShield>
  );
}
