/*
 * Shows the card on which a driver starts and stops sharing a trip's position. The start buttons
 * only open a consent sheet, and agreeing to it acts on useTripSharing. The grant, message and
 * busy flag from that hook then decide what the card says and which buttons work.
 */
import { useState } from "react";
import { isOpenTrip } from "../../../driver/trips";
import { newTrackingGrant, type TrackedTrip, trackingSubject } from "../../../tracking";
import { useCore } from "../../../ui/core";
import { AdaptedText, Button, Card, Notice, SwitchButton } from "../../../ui/kit";
import { useAuth } from "../../../ui/session/auth-context";
import { useT } from "../../../ui/theme/i18n";
import { BackgroundGuide } from "./background-guide";
import { Explained } from "./explained";
import { SensorReport } from "./sensor-report";
import { TripConsentSheet, type TripConsent } from "./trip-consent-sheet";
import { TripSafety } from "./trip-safety";
import { useTestDriver } from "./use-test-driver";
import { type TripSharing, useTripSharing } from "./use-trip-sharing";

/** Shares the position of one trip, if the driver wants to. */
export function TrackingCard({ trip }: { trip: TrackedTrip }) {
  const { session, signInEnded } = useAuth();
  // An ended sign-in counts as no driver, which takes the card away.
  const subject = signInEnded ? null : trackingSubject(session);
  if (!subject) return null;
  // The key joins driver and trip, so a change of either starts a new card. A consent sheet opened
  // for the old trip can't be agreed to for the new one.
  return <DriverTrackingCard key={`${subject} ${trip.id}`} subject={subject} trip={trip} />;
}

function DriverTrackingCard({ subject, trip }: { subject: string; trip: TrackedTrip }) {
  const t = useT();
  const { clock } = useCore().phone;
  const isTest = useTestDriver(subject);
  const sharing = useTripSharing(subject, trip);
  // Which consent is being asked for; null while no sheet is open.
  const [asking, setAsking] = useState<TripConsent | null>(null);
  const { grant, servicesOff, busy } = sharing;

  const report = isTest && <SensorReport subject={subject} trip={trip.id} />;
  // Only tests whether a grant could be made now; the grant itself is not kept.
  const canShare = newTrackingGrant(subject, trip, clock.now()) !== null;
  // With nothing shared and nothing that can be, the card is left out. A test driver still gets
  // the report alone once the trip is no longer open.
  if (!grant && !canShare) return report && !isOpenTrip(trip) && <Card>{report}</Card>;

  // The sheet closes first, yet asking still holds its kind for the rest of this call, since a
  // state setter doesn't change a value that was already read.
  const agree = () => {
    setAsking(null);
    if (asking === "safety") sharing.setWithSafety(true);
    // Checked again, since sharing may have begun, or the trip ended, while the driver was reading.
    else if (!grant && isOpenTrip(trip)) void sharing.toggle(asking === "wall");
  };
  return (
    <Card>
      <AdaptedText heading size="lg" weight="700">
        {t("driver.tracking.title")}
      </AdaptedText>
      <Explained title={t("driver.tracking.title")} body={t("driver.tracking.disclosure")}>
        <AdaptedText size="sm" tone="muted">
          {t("driver.tracking.disclosure.line")}
        </AdaptedText>
      </Explained>
      {!grant && <BackgroundGuide />}
      {report}
      {isTest && <TripSafety subject={subject} sharing={sharing} onTurnOn={() => setAsking("safety")} />}
      {servicesOff && <Notice tone="danger">{t("driver.tracking.servicesOff")}</Notice>}
      <SharedWith grant={grant} />
      <Refusal message={sharing.message} />
      <SwitchButton
        title={t(
          servicesOff
            ? "driver.tracking.turnOnLocation"
            : grant
              ? "driver.tracking.stop"
              : "driver.tracking.start",
        )}
        disabled={busy}
        onPress={() => (servicesOff || grant ? void sharing.toggle() : setAsking("trip"))}
      />
      {!grant && (
        <Button
          title={t("driver.tracking.wallStart")}
          variant="secondary"
          disabled={busy}
          onPress={() => setAsking("wall")}
        />
      )}
      {asking && (
        <TripConsentSheet kind={asking} busy={busy} onAgree={agree} onClose={() => setAsking(null)} />
      )}
    </Card>
  );
}

/** Says who sees the position, or who could see it. */
function SharedWith({ grant }: Pick<TripSharing, "grant">) {
  const t = useT();
  // A grant without a wall version needs no word on the office wall. Otherwise the disclosure
  // stays within reach, even before sharing begins, since the driver can still choose the wall
  // then.
  if (grant && !grant.officeWallVersion) {
    return <Notice tone="success">{t("driver.tracking.sharing")}</Notice>;
  }
  return (
    <Explained title={t("driver.sheet.officeTv.title")} body={t("driver.tracking.wallDisclosure")}>
      {grant ? (
        <Notice tone="success">{t("driver.tracking.wallSharing")}</Notice>
      ) : (
        <AdaptedText size="sm" tone="muted">
          {t("driver.tracking.wallDisclosure.line")}
        </AdaptedText>
      )}
    </Explained>
  );
}

function Refusal({ message }: Pick<TripSharing, "message">) {
  const t = useT();
  if (!message) return null;
  const notice = <Notice tone="danger">{t(message)}</Notice>;
  // Only the denied message is wrapped in the explanation of permissions; other messages stand
  // alone.
  if (message !== "driver.tracking.denied") return notice;
  return (
    <Explained title={t("driver.sheet.permissions.title")} body={t("driver.sheet.permissions.body")}>
      {notice}
    </Explained>
  );
}
