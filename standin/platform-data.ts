import { type DriverDiagnostic } from "@tarvo/domain/delivery/diagnostics";
import { type DriverNoticeChoice } from "@tarvo/domain/delivery/driver-notice";
import {
  type DutyDispositionReason,
  type DutyPosition,
  type DutyTransition,
} from "@tarvo/domain/delivery/duty";
import { type TripEvent, type TripEventResult } from "@tarvo/domain/delivery/events";
import { type PhotoUploadRequest } from "@tarvo/domain/delivery/photos";
import {
  type CrashRecord,
  type DrivingEvent,
  type SafetyDistance,
  type SafetyResponse,
} from "@tarvo/domain/delivery/safety";
import { type TripPosition } from "@tarvo/domain/delivery/trip-positions";
import { type TripStop } from "@tarvo/domain/delivery/trips";
import { riyadhDateOf, riyadhMidnight } from "@tarvo/domain/foundation/riyadh-time";
import { type PolicyStatus } from "@tarvo/domain/people/policy-records";
import { Refusal } from "./answer";
import { todaysTrips, tomorrowsTrips, yesterdaysTrips } from "./data/trip-plans";
import { openSalesDesk } from "./sales-desk";
import { openPlaces, planTrip } from "./trip-planning";
import { bringUpToDate, type LiveTrip } from "./trip-record";
import { openWorkDesk } from "./work-desk";

const DAY_MS = 86_400_000;

export interface StoredEvent {
  driver: string;
  event: TripEvent;
  /** The answer to the event when it first arrived. */
  result: TripEventResult;
  receivedAt: string;
}

export interface StoredPhoto {
  driver: string;
  request: PhotoUploadRequest;
  /** What was last put at the upload address. */
  bytes: Uint8Array | null;
  confirmedAt: string | null;
}

export interface StoredDuty {
  driver: string;
  startedAt: string;
  transitions: DutyTransition[];
  positions: DutyPosition[];
  /** Records that were settled without being stored. */
  retired: Map<string, DutyDispositionReason>;
}

/** A record of a phone, with the driver who sent it and the trip it belongs to. */
export type FromPhone<Record> = Record & { driver: string };
export type FromTrip<Record> = FromPhone<Record> & { tripId: string };

export type PlatformData = ReturnType<typeof openPlatformData>;

/** What each group of endpoints works with. */
export interface Platform {
  data: PlatformData;
  now: () => number;
}

/** Everything that the platform knows. Records from phones lie under the ids that the phones gave them. */
export function openPlatformData(now: () => number) {
  const trips: LiveTrip[] = [];
  const events = new Map<string, StoredEvent>();
  const knownPlaces = openPlaces();
  const firstDay = riyadhMidnight(riyadhDateOf(new Date(now()))).getTime() - DAY_MS;
  let daysPlanned = 0;

  /** Dispatch plans until tomorrow, however long the platform runs. */
  function planAhead(): void {
    for (; firstDay + daysPlanned * DAY_MS <= now() + DAY_MS; daysPlanned += 1) {
      const date = riyadhDateOf(new Date(firstDay + daysPlanned * DAY_MS));
      const isPast = daysPlanned === 0;
      const plans = isPast ? yesterdaysTrips : daysPlanned % 2 === 1 ? todaysTrips : tomorrowsTrips;
      const day = { date, isPast, earlierTrips: [...trips], knownPlaces };
      trips.push(...plans.map((plan, number) => planTrip(plan, number, day)));
    }
  }

  /** The trips that dispatch has given to a driver, of any date. */
  function tripsOf(driver: string): LiveTrip[] {
    planAhead();
    return trips.filter((trip) => trip.driver?.code === driver && trip.publishedAt !== null);
  }

  planAhead();
  return {
    /** The trips themselves, not copies, so that a test can play dispatch and change them. */
    trips,
    events,
    photos: new Map<string, StoredPhoto>(),
    tripPositions: new Map<string, FromTrip<TripPosition>>(),
    /** Ids of positions that were taken but not kept. */
    discardedPositions: new Set<string>(),
    duties: new Map<string, StoredDuty>(),
    diagnostics: new Map<string, FromPhone<DriverDiagnostic>>(),
    noticeChoices: new Map<string, FromPhone<DriverNoticeChoice>>(),
    drivingEvents: new Map<string, FromTrip<DrivingEvent>>(),
    distances: new Map<string, FromTrip<SafetyDistance>>(),
    crashes: new Map<string, FromTrip<CrashRecord> & { responses: SafetyResponse[] }>(),
    /** What each driver last declared, by driver and date. */
    availability: new Map<string, boolean>(),
    work: openWorkDesk(now),
    sales: openSalesDesk(now),
    /** Who has accepted the workplace terms, by user. */
    acceptances: new Map<string, PolicyStatus>(),

    tripsOf,
    tripsOn(driver: string, date: string): LiveTrip[] {
      const onDate = tripsOf(driver).filter((trip) => trip.date === date);
      return onDate.map((trip) => bringUpToDate(trip, now()));
    },
    /** A trip that this driver has now, or a refusal. */
    tripOf(driver: string, tripId: string): LiveTrip {
      const trip = tripsOf(driver).find(({ id }) => id === tripId);
      if (!trip) throw new Refusal(404, "not_found", "No such trip of yours");
      return bringUpToDate(trip, now());
    },
    findStop(stopId: string): { trip: LiveTrip; stop: TripStop } | null {
      for (const trip of trips) {
        const stop = trip.stops.find(({ id }) => id === stopId);
        if (stop) return { trip, stop };
      }
      return null;
    },
    /** The steps that took effect on a trip or on one of its stops, in the order of their arrival. */
    applied(id: string): TripEvent[] {
      return [...events.values()]
        .filter(({ event, result }) => result.applied && [event.tripId, stopOf(event)].includes(id))
        .map(({ event }) => event);
    },
  };
}

function stopOf(event: TripEvent): string | undefined {
  return "stopId" in event ? event.stopId : undefined;
}
