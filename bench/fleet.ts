import { extractSpecs } from "@tarvo/domain/catalogue/quotes/names/specs";
import {
  planDispatchDay,
  type PlannerOrder,
  type PlannerVehicle,
} from "@tarvo/domain/fleet/dispatch/day-planner";
import { type PlannerDriver } from "@tarvo/domain/fleet/dispatch/drivers";
import { estimateItemSize } from "@tarvo/domain/fleet/loads/size-estimate";
import { SIZE_TYPES } from "@tarvo/domain/fleet/loads/size-types";
import { stopLoad } from "@tarvo/domain/fleet/loads/truck-load";
import { VEHICLE_SPECS } from "@tarvo/domain/fleet/loads/vocabulary";
import { mulberry32 } from "../domain/src/purchasing/demand/statistics.ts";
import { type Measure, medianMs } from "./measure";

const STOPS = 300;
const LINES = 60;
const TRUCKS = 25;
const ITEMS = 20_000;

export function benchFleet(): Measure[] {
  return [planningADay(), sizingTheCatalogue()];
}

/** A branch's busiest day, against weighing each stop once. */
function planningADay(): Measure {
  const catalogue = items(500).map((item) => ({ ...item, size: estimateItemSize(item) }));
  const random = mulberry32(1);
  const orders = Array.from({ length: STOPS }, (_, index): PlannerOrder => {
    const lines = Array.from({ length: LINES }, () => {
      const { itemCode, nameAr, size } = catalogue[Math.floor(random() * catalogue.length)]!;
      return { itemCode, nameAr, nameEn: null, qty: 1 + Math.floor(random() * 3), size };
    });
    const id = `stop-${index}`;
    const load = { id, sequence: index + 1, size: 0.5, status: "pending" as const, lines };
    return { key: id, number: id, area: `area ${index % 12}`, load };
  });
  const vehicles = Array.from({ length: TRUCKS }, (_, index): PlannerVehicle => {
    const vehicleClass = index % 2 ? "truck_small" : "truck_6m";
    const id = `truck-${index}`;
    return { id, code: id, vehicleClass, capacityLoads: null, loadSpec: VEHICLE_SPECS[vehicleClass] };
  });
  const drivers = vehicles.map(({ id }, index): PlannerDriver => ({
    code: id,
    role: "driver",
    classes: null,
    recentTrips: index % 5,
  }));
  const { trips } = planDispatchDay(orders, vehicles, drivers);
  return {
    name: `planning ${STOPS} stops on ${TRUCKS} trucks`,
    ms: medianMs(() => planDispatchDay(orders, vehicles, drivers), 9),
    baseline: "weighing each stop",
    baselineMs: medianMs(() => orders.map(({ load }) => stopLoad(load)), 9),
    limitMs: 50,
    holds: trips.length === TRUCKS,
  };
}

/** All sizes of a catalogue, against reading the figures in its names. */
function sizingTheCatalogue(): Measure {
  const catalogue = items(ITEMS);
  return {
    name: `sizes of ${ITEMS} items`,
    ms: medianMs(() => catalogue.map((item) => estimateItemSize(item))),
    baseline: "reading the names' figures",
    baselineMs: medianMs(() => catalogue.map(({ nameAr }) => extractSpecs(nameAr))),
    limitMs: 2000,
  };
}

function items(count: number) {
  const phrases = SIZE_TYPES.flatMap(({ pattern }) => pattern.split("|"));
  return Array.from({ length: count }, (_, index) => ({
    itemCode: `I-${index}`,
    nameAr: `طقم ${phrases[index % phrases.length]} ${20 + (index % 90)} مم ${1 + (index % 5)} متر موديل ${index}`,
    category: ["سباكة", "كهرباء", "مواد بناء"][index % 3],
    unit: ["حبة", "كرتون", "متر"][index % 3],
  }));
}
