/*
 * Words a trip's sensor report as rows of small text. Each report gets a line for its status, but
 * only a queued one goes on to the range, the impact threshold and which sensors are there.
 */
import { type TripSensorReport } from "../../../tracking";
import { AdaptedText } from "../../../ui/kit";
import { useT } from "../../../ui/theme/i18n";

/** What the phone's sensors can do, as the trip's report tells the server. */
export function SensorRows({ report }: { report: TripSensorReport }) {
  const t = useT();
  const status = <AdaptedText size="sm">{t(`driver.safety.sensorStatus.${report.status}`)}</AdaptedText>;
  if (report.status !== "queued") return status;

  const { accelerometer, gyroscope, deviceMotion, accelerometerMaxG, impactThresholdG } = report.sensors;
  const unknown = t("driver.safety.sensorUnknown");
  // Keeps at most three decimals, and Number drops the zeros at the end: 8 shows as ±8 g and
  // 15.99951 as ±16 g.
  const range = accelerometerMaxG === null ? unknown : `±${Number(accelerometerMaxG.toFixed(3))} g`;
  // Null shows as unknown and is kept apart from false, which says no.
  const has = (sensor: boolean | null) =>
    sensor === null ? unknown : t(sensor ? "driver.safety.sensorYes" : "driver.safety.sensorNo");
  return (
    <>
      {status}
      <AdaptedText size="sm">{t("driver.safety.sensorRange", { range })}</AdaptedText>
      <AdaptedText size="sm">
        {t("driver.safety.sensorThreshold", { threshold: impactThresholdG })}
      </AdaptedText>
      <AdaptedText size="sm">
        {t("driver.safety.sensorAvailability", {
          accel: has(accelerometer),
          gyro: has(gyroscope),
          motion: has(deviceMotion),
        })}
      </AdaptedText>
    </>
  );
}
