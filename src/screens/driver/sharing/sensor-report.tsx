/*
 * Builds a sheet with what the phone holds on a driver's shift and trip, polled every five
 * seconds. ReportSheet is mounted only once it is opened, so nothing is read before that.
 * useReport turns each read into state, and readReport gathers the parts at the same time. A part
 * that can't be read becomes an error value instead of rejecting the whole read.
 */
import { useCallback, useState } from "react";
import { fallBackTo, ignore } from "../../../async/ignore";
import {
  type DutyTraceEntry,
  type FleetReport,
  type QueuedTripEvent,
  type SafetyQueueEntry,
  type TrackingOperations,
  trackingSubject,
  type TripSensorReport,
} from "../../../tracking";
import { useCore } from "../../../ui/core";
import { AdaptedText, BottomSheet, Button } from "../../../ui/kit";
import { type PolledRead } from "../../../ui/polling";
import { useAuth } from "../../../ui/session/auth-context";
import { useT } from "../../../ui/theme/i18n";
import { usePolling } from "../../../ui/use-polling";
import { DrivingEvents } from "./driving-events";
import { DutyTraceRows } from "./duty-trace-rows";
import { FleetRows } from "./fleet-rows";
import { NativeDutyRequestReport } from "./gps-request-report";
import { SafetyQueueDetails } from "./safety-queue-details";
import { SensorRows } from "./sensor-rows";

const READ_MS = 5_000;
const EVENTS_SHOWN = 20;

interface SensorReportProps {
  subject: string;
  trip: string | null;
}

/** The report on a shift's card, only for the driver who is signed in. */
export function DutySensorReport({ subject, trip }: SensorReportProps) {
  const { session, signInEnded } = useAuth();
  // A session whose sign-in has ended counts as nobody's, even if it still carries the same
  // subject.
  const isOwn = !signInEnded && trackingSubject(session) === subject;
  // The key gives each trip a fresh report, so a sheet left open for one trip closes when the trip
  // changes.
  return isOwn && <SensorReport key={trip} subject={subject} trip={trip} />;
}

/** All that this phone knows about the shift and what tracking has sent, for test drivers. */
export function SensorReport({ subject, trip }: SensorReportProps) {
  const t = useT();
  const [open, setOpen] = useState(false);
  return (
    <>
      <Button title={t("driver.safety.showSensors")} variant="secondary" onPress={() => setOpen(true)} />
      {open && <ReportSheet subject={subject} trip={trip} onClose={() => setOpen(false)} />}
    </>
  );
}

function ReportSheet({ subject, trip, onClose }: SensorReportProps & { onClose(): void }) {
  const t = useT();
  const [limit, setLimit] = useState(EVENTS_SHOWN);
  const { fleet, trace, queue, sensors, events } = useReport(subject, trip, limit);
  return (
    <BottomSheet fullHeight visible title={t("driver.safety.showSensors")} onClose={onClose}>
      <AdaptedText size="sm" tone="muted">
        {t("driver.safety.report.times")}
      </AdaptedText>
      <FleetRows fleet={fleet} />
      <NativeDutyRequestReport subject={subject} />
      <SafetyQueueDetails groups={queue} />
      <DutyTraceRows entries={trace} />
      {sensors && <SensorRows report={sensors} />}
      {sensors && sensors.status !== "error" && (
        <DrivingEvents events={events} limit={limit} onMore={() => setLimit(limit + EVENTS_SHOWN)} />
      )}
    </BottomSheet>
  );
}

/** What the report shows. Each part may fail on its own, which leaves the others readable. */
interface Report {
  fleet: FleetReport | "error" | null;
  trace: readonly DutyTraceEntry[] | "error" | null;
  queue: readonly SafetyQueueEntry[] | "error" | null;
  /** Null if there is no trip. */
  sensors: TripSensorReport | null;
  events: readonly QueuedTripEvent[];
}

/**
 * Null in the first three parts means not read yet, so the sheet can open before the first read is
 * done.
 */
const UNREAD: Report = { fleet: null, trace: null, queue: null, sensors: null, events: [] };

function useReport(subject: string, trip: string | null, limit: number): Report {
  const { tracking } = useCore();
  const [report, setReport] = useState(UNREAD);
  // Depends on the limit, so asking for more events makes a new read function. An answer is stored
  // only while its read is current; otherwise a slow one for the old limit could replace the newer
  // one.
  const read = useCallback<PolledRead<void>>(
    async (isCurrent) => {
      const next = await readReport(tracking, subject, trip, limit);
      if (isCurrent()) setReport(next);
    },
    [tracking, subject, trip, limit],
  );
  usePolling(read, READ_MS);
  return report;
}

async function readReport(
  tracking: TrackingOperations,
  subject: string,
  trip: string | null,
  limit: number,
): Promise<Report> {
  // Turns a rejection into the value "error", since a single rejected part would make Promise.all
  // reject for all of them.
  const orError = <Result,>(read: Promise<Result>) => read.catch(fallBackTo("error" as const));
  // Reads one event more than is shown, which tells whether there are more.
  const ofTrip = trip !== null && readTripReport(tracking, subject, trip, limit + 1);
  // Without a trip, ofTrip is false and the fixed empty part takes its place, which Promise.all
  // accepts as a plain value. With a limit of 20, 21 events are asked for.
  const [fleet, trace, queue, { sensors, events }] = await Promise.all([
    orError(tracking.readFleetDelivery(subject)),
    orError(tracking.readDutyTrace(subject)),
    orError(tracking.readSafetyQueueReport(subject, trip)),
    ofTrip || { sensors: null, events: [] },
  ]);
  return { fleet, trace, queue, sensors, events };
}

async function readTripReport(
  tracking: TrackingOperations,
  subject: string,
  trip: string,
  limit: number,
): Promise<Pick<Report, "sensors" | "events">> {
  // Sensors and events fail together: if one can't be read, the other is dropped as well. The
  // error status then makes ReportSheet leave out the list of events.
  try {
    const [sensors, events] = await Promise.all([
      tracking.readTripSensorReport(subject, trip),
      tracking.queuedTripEvents(subject, trip, limit),
    ]);
    return { sensors, events };
  } catch (error) {
    ignore(error);
    return { sensors: { status: "error" }, events: [] };
  }
}
