import { compareTexts } from "../../collation.ts";
import { type VehicleClass } from "../../delivery/vocabulary.ts";
import { canDriveVehicle, type PlannerDriver } from "./drivers.ts";

/** Who drives the vehicles of a day, which set out one by one. The least busy drivers go first. */
export function createCrews<Driver extends PlannerDriver>(drivers: readonly Driver[]) {
  const leastBusyFirst = [...drivers].sort(
    (a, b) => a.recentTrips - b.recentTrips || compareTexts(a.code, b.code),
  );
  const underWay: VehicleClass[] = [];
  let crew: Driver[] = [];
  // Until the next vehicle sets out, the answer depends only on the class that is asked for.
  const known = new Map<VehicleClass, Driver[] | null>();
  const crewWith = (vehicleClass: VehicleClass) => {
    const found = known.has(vehicleClass)
      ? known.get(vehicleClass)!
      : matchDrivers([...underWay, vehicleClass], leastBusyFirst);
    known.set(vehicleClass, found);
    return found;
  };
  return {
    canAdd: (vehicleClass: VehicleClass) => crewWith(vehicleClass) !== null,
    /** Adds a vehicle, for which vehicles already under way may change their drivers. */
    add(vehicleClass: VehicleClass) {
      crew = crewWith(vehicleClass) ?? crew;
      underWay.push(vehicleClass);
      known.clear();
    },
    /** In the order in which their vehicles set out. */
    drivers: () => crew,
  };
}

/**
 * Returns a driver for each vehicle, or null when there aren't enough. Drivers who can take another vehicle leave
 * theirs to those who can't.
 */
function matchDrivers<Driver extends PlannerDriver>(
  vehicles: readonly VehicleClass[],
  drivers: readonly Driver[],
): Driver[] | null {
  const holders = new Map<number, Driver>();
  const findVehicle = (driver: Driver, visited: Set<number>): boolean => {
    const eligible = [...vehicles.keys()].filter(
      (vehicle) => !visited.has(vehicle) && canDriveVehicle(driver, vehicles[vehicle]!),
    );
    const canBeFreed = (vehicle: number) => {
      if (visited.has(vehicle)) return false;
      visited.add(vehicle);
      return findVehicle(holders.get(vehicle)!, visited);
    };
    const vehicle = eligible.find((one) => !holders.has(one)) ?? eligible.find(canBeFreed);
    if (vehicle === undefined) return false;
    holders.set(vehicle, driver);
    return true;
  };
  for (const driver of drivers) {
    if (findVehicle(driver, new Set()) && holders.size === vehicles.length) {
      return [...vehicles.keys()].map((vehicle) => holders.get(vehicle)!);
    }
  }
  return null;
}
