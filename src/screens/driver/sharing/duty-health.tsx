/*
 * Polls the health of a shift and draws it as lines of text. `useDutyHealth` keeps the last result
 * together with the time at which it was read, and `DutyHealthRows` works out the age of the last
 * position from that pair. A failed read clears the pair, so the rows disappear instead of showing
 * old values.
 */
import { useIsFocused } from "expo-router";
import { useCallback, useState } from "react";
import { View } from "react-native";
import { fallBackTo } from "../../../async/ignore";
import { type Translate } from "../../../i18n/translate";
import { useCore } from "../../../ui/core";
import { AdaptedText, layout } from "../../../ui/kit";
import { type PolledRead } from "../../../ui/polling";
import { useT } from "../../../ui/theme/i18n";
import { usePolling } from "../../../ui/use-polling";
import { readDutyHealth } from "./read-duty-health";
import { type DutyHealth, type FixAge, fixAge } from "./tracking-health";

const READ_MS = 5_000;

/** Shows whether positions are recorded and sent during a shift, and nothing while that can't be read. */
export function DutyHealthRows({ subject }: { subject: string }) {
  const t = useT();
  const reading = useDutyHealth(subject);
  if (!reading) return null;

  const { health, readAt } = reading;
  // The age is measured up to the time of the read, not of the render, so rendering again doesn't
  // change it.
  const age = fixAge(health.lastFixAt, readAt);
  // When battery saver blocks positions, that warning replaces the milder line about power saving,
  // so the two are never shown together.
  const saverBlocks = health.blockers.includes("battery_saver_location");
  return (
    <View style={layout.stack}>
      <AdaptedText weight="700">{t("driver.health.title")}</AdaptedText>
      <AdaptedText size="sm">
        {t("driver.health.sampling", { mode: t(`driver.health.sampling.${health.sampling}`) })}
      </AdaptedText>
      <AdaptedText size="sm" tone={age?.stale ? "danger" : "plain"}>
        {t("driver.health.lastFix", { age: ageText(t, age) })}
      </AdaptedText>
      <AdaptedText size="sm">{t("driver.health.queued", { count: health.queued })}</AdaptedText>
      <AdaptedText size="sm" tone={health.battery === "restricted" ? "danger" : "plain"}>
        {t("driver.health.battery", { state: t(`driver.health.battery.${health.battery}`) })}
      </AdaptedText>
      {saverBlocks && (
        <AdaptedText size="sm" tone="danger">
          {t("driver.health.saverBlocks")}
        </AdaptedText>
      )}
      {!saverBlocks && health.powerSave && (
        <AdaptedText size="sm" tone="muted">
          {t("driver.health.powerSave")}
        </AdaptedText>
      )}
    </View>
  );
}

function useDutyHealth(subject: string) {
  const { phone, tracking } = useCore();
  const [reading, setReading] = useState<{ health: DutyHealth; readAt: number } | null>(null);
  const read = useCallback<PolledRead<void>>(
    async (isCurrent) => {
      // A failure becomes null, which the next line stores like any other result.
      const health = await readDutyHealth(subject, tracking).catch(fallBackTo(null));
      // Checked after the wait, because a read that has been overtaken meanwhile must not replace
      // the state. The clock is read here, too, once the health has arrived.
      if (isCurrent()) setReading(health && { health, readAt: phone.clock.now() });
    },
    [subject, phone.clock, tracking],
  );
  usePolling(read, READ_MS, useIsFocused());
  return reading;
}

/**
 * Without a position there is no age. The text then says so, and the line keeps its plain tone,
 * since `age?.stale` is undefined.
 */
function ageText(t: Translate, age: FixAge | null): string {
  return age ? t(`driver.health.age.${age.unit}`, { n: age.n }) : t("driver.health.age.none");
}
