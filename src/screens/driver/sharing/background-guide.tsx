import { useEffect, useState } from "react";
import { fallBackTo } from "../../../async/ignore";
import { type BackgroundSettings } from "../../../device/sensor-range-module";
import { useCore } from "../../../ui/core";
import { AdaptedText, Button } from "../../../ui/kit";
import { systemAlert } from "../../../ui/system-alert";
import { useT } from "../../../ui/theme/i18n";
import { readBackgroundSettings } from "./background-settings";
import { Explained } from "./explained";
import { manufacturerGuide } from "./maker-guide";

interface BackgroundGuideProps {
  /** Whether the phone's battery settings have interrupted the tracking. */
  recovery?: boolean;
  disabled?: boolean;
}

/** Explains, in the words of the phone's maker, where to allow the app to work in the background. */
export function BackgroundGuide({ recovery = false, disabled = false }: BackgroundGuideProps) {
  const t = useT();
  const { phone, tracking } = useCore();
  const { native } = tracking;
  const settings = useBackgroundSettings();
  const exempt = settings?.batteryExempt === true;

  const open = async () => {
    const ways = [
      !exempt && native.requestBatteryExemption,
      native.openBatterySettings,
      recovery && (() => phone.settings.openApp().then(() => true)),
    ];
    for (const way of ways) if (way && (await way().catch(fallBackTo(false)))) return;
    systemAlert(t("driver.battery.open"), t("driver.battery.manual"));
  };
  const button = (recovery || !exempt) && (
    <Button
      title={t(exempt ? "driver.recovery.action.app" : "driver.battery.open")}
      variant="secondary"
      disabled={disabled}
      onPress={() => void open()}
    />
  );
  const why = t(recovery ? "driver.battery.afterInterruption" : "driver.sheet.battery.body");
  const guide = t(manufacturerGuide(settings?.manufacturer ?? "", settings?.brand));
  return (
    <>
      <Explained title={t("driver.sheet.battery.title")} body={`${why}\n${guide}`} footer={button}>
        {!recovery && <AdaptedText size="sm">{t("driver.battery.why")}</AdaptedText>}
      </Explained>
      {button}
    </>
  );
}

/**
 * What the phone allows the app in the background. Read again when the driver comes back, perhaps from the phone's
 * settings.
 */
function useBackgroundSettings(): BackgroundSettings | null {
  const { phone, tracking } = useCore();
  const { native } = tracking;
  const [settings, setSettings] = useState(() => readBackgroundSettings(native));
  useEffect(
    () =>
      phone.appState.onChange((active) => {
        if (active) setSettings(readBackgroundSettings(native));
      }),
    [phone.appState, native],
  );
  return settings;
}
