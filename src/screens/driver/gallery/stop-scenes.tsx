import { type StopStatus } from "@tarvo/domain/delivery/vocabulary";
import { type StopAction, stopActions } from "../../../driver/stop-actions";
import { type TranslationKey } from "../../../i18n/en";
import { AdaptedText, Card, LargeButton, LinkButton, ToneChip } from "../../../ui/kit";
import { useT } from "../../../ui/theme/i18n";
import { LoadSummary } from "../load/load-summary";
import { navigationUrl } from "../stop/links";
import { StopCard } from "../stop/stop-card";
import { NextStopPreview, SegmentedTripProgress } from "../trip-progress";
import { sampleStop, sampleTrip } from "./sample-stop";
import { type Scene, type ShowScene } from "./scenes";

const inert = () => undefined;
const inertLinks = async () => true;

export function DaySample({ show }: { show: ShowScene }) {
  const t = useT();
  const trip = sampleTrip();
  const [, current, following] = trip.stops;
  if (!current || !following) return null;
  return (
    <>
      <Card>
        <SegmentedTripProgress trip={trip} />
      </Card>
      <StopCard stop={current} position={2} total={3} highlight openLinks={inertLinks} />
      <NextStopPreview current={current} following={following} position={3} total={3} />
      <LargeButton title={t("driver.stop.arrived")} onPress={() => show("driver.stopStatus.arrived")} />
    </>
  );
}

/** Two loads, of which the first or both are on the truck. */
export function LoadSample({ allLoaded = false }: { allLoaded?: boolean }) {
  const t = useT();
  const total = 2;
  const state = t(allLoaded ? "driver.load.loaded" : "driver.load.armed");
  const row = (n: number, text: string) => (
    <AdaptedText>{`${t("driver.load.position", { n, total })} · ${text}`}</AdaptedText>
  );
  return (
    <>
      <LoadSummary
        slots={[
          { id: "1", label: "1", size: 1, done: true, armed: false },
          { id: "2", label: "2", size: 1, done: allLoaded, armed: !allLoaded },
        ]}
      >
        <ToneChip tone={allLoaded ? "success" : "primary"}>
          {t(allLoaded ? "driver.load.allLoaded" : "driver.load.armed")}
        </ToneChip>
        {row(1, t("driver.load.loaded"))}
        {row(2, state)}
      </LoadSummary>
      <LargeButton title={t("driver.load.go")} onPress={inert} />
    </>
  );
}

const ACTIONS: Record<StopAction, { title: TranslationKey; leadsTo: Scene }> = {
  navigate: { title: "driver.stop.navigate", leadsTo: "driver.stopStatus.en_route" },
  here: { title: "driver.stop.arrived", leadsTo: "driver.stopStatus.arrived" },
  deliver: { title: "driver.stop.deliver", leadsTo: "driver.handover.title" },
  fail: { title: "driver.stop.fail", leadsTo: "driver.stop.fail" },
};

export function StopSample({ status, show }: { status: StopStatus; show: ShowScene }) {
  const t = useT();
  const stop = sampleStop(status);
  const { primary, secondary } = stopActions(stop, navigationUrl(stop) !== null);
  const others = (["deliver", "here", "fail"] as const).filter((action) => secondary.includes(action));
  const button = (action: StopAction) => {
    const { title, leadsTo } = ACTIONS[action];
    return { title: t(title), onPress: () => show(leadsTo) };
  };
  return (
    <>
      <StopCard
        stop={stop}
        position={2}
        total={2}
        highlight={status === "en_route" || status === "arrived"}
        openLinks={inertLinks}
      />
      {primary && <LargeButton {...button(primary)} />}
      {others.map((action) => (
        <LinkButton key={action} {...button(action)} />
      ))}
    </>
  );
}
