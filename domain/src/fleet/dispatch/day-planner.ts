import { compareTexts } from "../../collation.ts";
import { fitsCapacity, type LoadedStop, loadsOnTrip } from "../../delivery/planning.ts";
import { TRIP_STOPS_MAX, type VehicleClass } from "../../delivery/vocabulary.ts";
import { rounded } from "../../foundation/statistics.ts";
import { districtKey } from "../../foundation/text.ts";
import { bedLimitCm, capacityOf, type LoadStop, stopLoad } from "../loads/truck-load.ts";
import { type VehicleSpec } from "../vehicle-spec.ts";
import { createCrews } from "./crews.ts";
import { type WaitingReason } from "./day-plan.ts";
import { type PlannerDriver } from "./drivers.ts";

export type PlannerLoad = LoadStop & Pick<LoadedStop, "replannedFrom">;

export interface PlannerOrder {
  key: string;
  number: string;
  /** Why the order can't be planned, when the caller knows already. */
  problem?: WaitingReason | null;
  area: string | null;
  load: PlannerLoad;
}

export interface PlannerVehicle {
  id: string;
  code: string;
  vehicleClass: VehicleClass;
  /** Null for no limit. */
  capacityLoads: number | null;
  loadSpec: VehicleSpec | null;
}

export interface PlannedDay<Order, Vehicle, Driver> {
  trips: { vehicle: Vehicle; driver: Driver; stops: Order[] }[];
  waiting: { key: string; number: string; reason: WaitingReason }[];
}

/**
 * Puts each order in turn on the smallest vehicle that takes it: on one that goes to its area, else on an empty one
 * for which a driver is left, else on any that is under way. Orders that fit nowhere wait. Leave out vehicles and
 * drivers that have a trip already, since all count as free; `plannerLoadFits` tells what such a trip still takes.
 */
export function planDispatchDay<
  Order extends PlannerOrder,
  Vehicle extends PlannerVehicle,
  Driver extends PlannerDriver,
>(
  orders: readonly Order[],
  vehicles: readonly Vehicle[],
  drivers: readonly Driver[],
): PlannedDay<Order, Vehicle, Driver> {
  const trucks = smallestFirst(vehicles).map((vehicle) => ({
    vehicle,
    stops: [] as Order[],
    areas: new Set<string>(),
    onBoard: EMPTY,
  }));
  const underWay: typeof trucks = [];
  const crews = createCrews(drivers);

  const place = (order: Order): WaitingReason | null => {
    const { load } = order;
    const area = districtKey(order.area);
    const cargo = cargoOf(load);
    const fitting = trucks.filter(({ vehicle, onBoard }) => fits(vehicle, onBoard, load, cargo));
    const truck =
      fitting.find(({ areas }) => area && areas.has(area)) ??
      fitting.find(({ vehicle, stops }) => stops.length === 0 && crews.canAdd(vehicle.vehicleClass)) ??
      fitting.find(({ stops }) => stops.length > 0);
    if (!truck) return fitting.length > 0 ? "driver" : "vehicle";

    if (truck.stops.length === 0) {
      crews.add(truck.vehicle.vehicleClass);
      underWay.push(truck);
    }
    truck.stops.push(order);
    if (area) truck.areas.add(area);
    truck.onBoard = {
      loads: loadsOnTrip(truck.stops.map((stop) => stop.load)),
      cargo: together(truck.onBoard.cargo, cargo),
    };
    return null;
  };

  const waiting: PlannedDay<Order, Vehicle, Driver>["waiting"] = [];
  for (const order of orders) {
    const reason = order.problem ?? place(order);
    if (reason) waiting.push({ key: order.key, number: order.number, reason });
  }
  const trips = underWay.map(({ vehicle, stops }, index) => ({
    vehicle,
    driver: crews.drivers()[index]!,
    stops,
  }));
  return { trips, waiting };
}

function smallestFirst<Vehicle extends PlannerVehicle>(vehicles: readonly Vehicle[]): Vehicle[] {
  const payload = ({ loadSpec }: Vehicle) => loadSpec?.payloadKg ?? 0;
  return [...vehicles].sort((a, b) => payload(a) - payload(b) || compareTexts(a.code, b.code));
}

/** Whether one more load may join those on a vehicle's trip. */
export function plannerLoadFits(
  vehicle: PlannerVehicle,
  loads: readonly PlannerLoad[],
  load: PlannerLoad,
): boolean {
  const onBoard = { loads: loadsOnTrip(loads), cargo: loads.map(cargoOf).reduce(together, NO_CARGO) };
  return fits(vehicle, onBoard, load, cargoOf(load));
}

/** What goods come to, on a trip or alone. */
interface Cargo {
  stops: number;
  weightKg: number;
  volumeM3: number;
  longestCm: number;
  /** Stops of which only the size is known. */
  assumed: number;
  hasUnknownItems: boolean;
}

interface OnBoard {
  /**
   * Truck loads as dispatch counts them. The number may fall with a new stop, since it may be the second try of a stop
   * that is on board already.
   */
  loads: number;
  cargo: Cargo;
}

const NO_CARGO: Cargo = {
  stops: 0,
  weightKg: 0,
  volumeM3: 0,
  longestCm: 0,
  assumed: 0,
  hasUnknownItems: false,
};
const EMPTY: OnBoard = { loads: 0, cargo: NO_CARGO };

function cargoOf(load: PlannerLoad): Cargo {
  if (load.status === "skipped") return { ...NO_CARGO, stops: 1 };
  const { weightKg, volumeM3, longestCm, assumed, unknownLines } = stopLoad(load);
  const hasUnknownItems = unknownLines > 0;
  return { stops: 1, weightKg, volumeM3, longestCm, assumed: Number(assumed), hasUnknownItems };
}

function together(a: Cargo, b: Cargo): Cargo {
  return {
    stops: a.stops + b.stops,
    weightKg: rounded(a.weightKg + b.weightKg, 2),
    volumeM3: rounded(a.volumeM3 + b.volumeM3, 3),
    longestCm: Math.max(a.longestCm, b.longestCm),
    assumed: a.assumed + b.assumed,
    hasUnknownItems: a.hasUnknownItems || b.hasUnknownItems,
  };
}

/** How much too heavy an assumed load may seem, since its share of a truck's payload is rounded to 0.01 kg. */
const ASSUMED_ROUNDING_KG = 0.005;

function fits(
  { loadSpec, capacityLoads }: PlannerVehicle,
  onBoard: OnBoard,
  load: PlannerLoad,
  cargo: Cargo,
): boolean {
  if (!loadSpec || !fitsCapacity(capacityLoads, onBoard.loads, load.size)) return false;
  const { stops, weightKg, volumeM3, longestCm, assumed, hasUnknownItems } = together(onBoard.cargo, cargo);
  return (
    stops <= TRIP_STOPS_MAX &&
    weightKg <= loadSpec.payloadKg + ASSUMED_ROUNDING_KG * assumed &&
    volumeM3 <= capacityOf(loadSpec) &&
    longestCm <= bedLimitCm(loadSpec) &&
    !hasUnknownItems
  );
}
