import { DRIVING_SAFETY } from "@tarvo/domain/delivery/safety";
import { View } from "react-native";
import { type TranslationKey } from "../../../i18n/en";
import { AdaptedText, Button, Card, InfoButton, layout } from "../../../ui/kit";
import { Glyph } from "../../../ui/theme/glyph";
import { useT } from "../../../ui/theme/i18n";
import { marks } from "../../../ui/theme/marks";
import { useTheme } from "../../../ui/theme/theme";
import { EmergencyButtons } from "../dispatch/dispatch-calls";
import { CrashAnswerButton, CrashCountdown } from "../safety/crash-pieces";
import { type Scene, type ShowScene } from "./scenes";

type CrashScene = Extract<
  Scene,
  `driver.safety.${"question" | "answeredOk" | "answeredHelp" | "alertQueued" | "alertSent"}`
>;

/**
 * What the screen says of the driver's answer, or of the alert that is sent without an answer; null while the driver is
 * being asked.
 */
const STATUS: Record<CrashScene, TranslationKey | null> = {
  "driver.safety.question": null,
  "driver.safety.answeredOk": "driver.safety.queued",
  "driver.safety.answeredHelp": "driver.safety.queued",
  "driver.safety.alertQueued": "driver.safety.alertQueued",
  "driver.safety.alertSent": "driver.safety.alertSent",
};

const inert = () => undefined;

export function CrashSample({ scene, show }: { scene: CrashScene; show: ShowScene }) {
  const t = useT();
  const status = STATUS[scene];
  const saidOk = scene === "driver.safety.answeredOk";
  const saidHelp = scene === "driver.safety.answeredHelp";
  return (
    <Card>
      <AdaptedText heading size="xl" weight="700">
        {t("driver.safety.question")}
      </AdaptedText>
      {status ? (
        <Status text={t(status)} arrived={scene === "driver.safety.alertSent"} />
      ) : (
        <>
          <CrashCountdown deadline={DRIVING_SAFETY.answerMs} now={0} />
          <AdaptedText>
            {t("driver.safety.countdown", { seconds: DRIVING_SAFETY.answerMs / 1000 })}
          </AdaptedText>
        </>
      )}
      {(saidOk || saidHelp) && <AdaptedText>{t(scene)}</AdaptedText>}
      <CrashAnswerButton
        title={t("driver.safety.ok")}
        disabled={saidOk}
        onPress={() => show("driver.safety.answeredOk")}
      />
      {!saidHelp && (
        <CrashAnswerButton
          help
          title={t("driver.safety.help")}
          onPress={() => show("driver.safety.answeredHelp")}
        />
      )}
      <EmergencyButtons dial={inert} />
      <AdaptedText>{t("driver.safety.emergencyRegions")}</AdaptedText>
      {status && <Button title={t("driver.safety.close")} variant="secondary" onPress={() => show(null)} />}
    </Card>
  );
}

function Status({ text, arrived }: { text: string; arrived: boolean }) {
  const palette = useTheme();
  const t = useT();
  return (
    <View style={layout.row}>
      <Glyph size={20} color={palette.text} strokeWidth={2.5}>
        {arrived ? marks.check : marks.clock}
      </Glyph>
      <AdaptedText weight="600" style={layout.grow}>
        {text}
      </AdaptedText>
      <InfoButton title={t("driver.sheet.crashStatus.title")} body={t("driver.sheet.crashStatus.body")} />
    </View>
  );
}
