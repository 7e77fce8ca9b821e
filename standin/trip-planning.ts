import { loadOrder, loadsOnTrip } from "@tarvo/domain/delivery/planning";
import {
  type OriginLocation,
  type StopContact,
  type TripDetail,
  type TripStop,
} from "@tarvo/domain/delivery/trips";
import { riyadhDateOf, riyadhMidnight } from "@tarvo/domain/foundation/riyadh-time";
import { SEED_LOCATIONS } from "@tarvo/domain/foundation/vocabularies";
import { type PlaceName, places } from "./data/places";
import { type StopPlan, type TripPlan } from "./data/trip-plans";
import { namedId } from "./named-id";
import { people } from "./people";
import { type LiveTrip, prove, proofOf } from "./trip-record";

const MINUTE = 60_000;
const MINUTES_PER_STOP = 50;

const origin: OriginLocation = {
  code: "WH-MAIN",
  nameAr: "المستودع الرئيسي",
  nameEn: "Main Warehouse",
  lat: 24.66517,
  lng: 46.83504,
};

export type KnownPlace = Pick<
  TripStop,
  "customerNo" | "customerName" | "customerNameEn" | "customerMobile" | "site" | "contacts"
>;

/** Every customer's place once, so that what a driver corrects there holds for each trip that goes there. */
export function openPlaces(): Record<PlaceName, KnownPlace> {
  const known = Object.entries(places).map(([name, { customer, site, contacts }]): [string, KnownPlace] => [
    name,
    {
      customerNo: customer.no,
      customerName: customer.name,
      customerNameEn: customer.nameEn,
      customerMobile: customer.mobile,
      site: site && { id: namedId("site", name), ...site },
      contacts: contacts.map((contact): StopContact => ({
        id: namedId("contact", name, contact.name),
        ...contact,
      })),
    },
  ]);
  return Object.fromEntries(known) as Record<PlaceName, KnownPlace>;
}

interface Day {
  date: string;
  /** The day is over: its trips have been driven. */
  isPast: boolean;
  earlierTrips: readonly LiveTrip[];
  knownPlaces: Record<PlaceName, KnownPlace>;
}

export function planTrip(plan: TripPlan, number: number, day: Day): LiveTrip {
  const { date, isPast } = day;
  const midnight = riyadhMidnight(date).getTime();
  const [hours = 0, minutes = 0] = plan.departs.split(":").map(Number);
  const departure = midnight + (hours * 60 + minutes) * MINUTE;
  // The morning's trucks are loaded the evening before, so that a driver can leave at any hour.
  const loadedBy = hours < 12 ? midnight - 360 * MINUTE : departure - 45 * MINUTE;
  const arrivalAt = (index: number) => departure + (index + 1) * MINUTES_PER_STOP * MINUTE;

  const stops = plan.stops.map((stop, index) => {
    const planned = planStop(stop, index, namedId("stop", date, plan.driver, number, index), day);
    if (isPast) closeStop(planned, stop, { loaded: departure, arrived: arrivalAt(index) });
    return planned;
  });
  const order = loadOrder(stops).map(({ id }) => id);
  for (const stop of stops) stop.loadPosition = order.indexOf(stop.id) + 1;

  const truck = SEED_LOCATIONS.find(({ code }) => code === plan.truck);
  const driver = people.find(({ employeeCode }) => employeeCode === plan.driver);
  return {
    id: namedId("trip", date, plan.driver, number),
    date,
    status: isPast ? "completed" : "planned",
    publishedAt: iso(midnight - 36 * 60 * MINUTE),
    truck: truck ? { code: truck.code, nameAr: truck.nameAr, nameEn: truck.nameEn } : null,
    driver: driver ? { code: plan.driver, name: driver.nameAr, nameEn: driver.nameEn } : null,
    notes: plan.notes ?? null,
    startedAt: isPast ? iso(departure) : null,
    completedAt: isPast ? iso(arrivalAt(stops.length)) : null,
    vehicleClass: truck?.vehicleClass ?? null,
    loads: loadsOnTrip(stops),
    capacityLoads: truck?.capacityLoads ?? null,
    counts: noCounts,
    completeness: null,
    stops,
    loadOrder: order,
    loadOrderChanged: false,
    origin,
    loading: plan.gated && !isPast ? { finishedAt: loadedBy, settledAt: 0, issues: 0 } : null,
  };
}

const noCounts: TripDetail["counts"] = {
  stops: 0,
  pending: 0,
  delivered: 0,
  failed: 0,
  skipped: 0,
  loaded: 0,
  unpinned: 0,
};

function planStop(plan: StopPlan, index: number, id: string, day: Day): TripStop {
  const { date, earlierTrips, knownPlaces } = day;
  const place = knownPlaces[plan.place];
  const midnight = riyadhMidnight(date).getTime();
  const stop: TripStop = {
    id,
    sequence: index + 1,
    loadPosition: null,
    status: "pending",
    ...place,
    receiver: place.contacts.find(({ canSign }) => canSign) ?? null,
    invoiceNumbers: [plan.invoice ?? `SI-${date.slice(2).replace(/-/g, "")}-${id.slice(0, 4).toUpperCase()}`],
    deliveryNote: plan.note,
    size: plan.size ?? 1,
    requestId: null,
    promisedDate: riyadhDateOf(new Date(midnight - (plan.daysLate ?? 0) * 1440 * MINUTE)),
    navigationUrl: null,
    loadedAt: null,
    loadWaiverReason: null,
    arrivedAt: null,
    completedAt: null,
    failureReason: null,
    failureNote: null,
    partial: false,
    receivedBy: null,
    evidence: proofOf({}),
    replannedFrom: plan.keptOnTruck ? earlierTry(earlierTrips, place) : null,
  };
  if (stop.replannedFrom) {
    stop.loadedAt = iso(midnight - 360 * MINUTE);
    prove(stop, { loading: "done" });
  }
  return stop;
}

function earlierTry(trips: readonly LiveTrip[], { customerNo }: KnownPlace): TripStop["replannedFrom"] {
  const replanned = new Set(trips.flatMap(({ stops }) => stops.map((stop) => stop.replannedFrom?.stopId)));
  for (const { date, status, stops } of trips) {
    const stop = stops.find((candidate) => candidate.customerNo === customerNo);
    if (stop?.status !== "failed" || replanned.has(stop.id)) continue;
    const { id, failureReason } = stop;
    return { stopId: id, date, status: stop.status, failureReason, tripCancelled: status === "cancelled" };
  }
  return null;
}

function closeStop(stop: TripStop, plan: StopPlan, at: { loaded: number; arrived: number }): void {
  stop.loadedAt = iso(at.loaded);
  stop.arrivedAt = iso(at.arrived);
  stop.completedAt = iso(at.arrived + 15 * MINUTE);
  prove(stop, { loading: "done", arrival_gps: "done" });
  if (plan.failed) {
    stop.status = "failed";
    stop.failureReason = plan.failed;
    return;
  }
  stop.status = "delivered";
  stop.partial = plan.partial ?? false;
  stop.receivedBy = stop.receiver?.name ?? stop.customerName;
  prove(stop, { delivery_gps: "done", delivery_photo: "done", receiver: "done", signature: "done" });
}

const iso = (time: number) => new Date(time).toISOString();
