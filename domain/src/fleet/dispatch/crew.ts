import type { VehicleClass } from "../../delivery/vocabulary.ts";
import { canDriveVehicle, type PlannerDriver } from "./drivers.ts";

/**
 * A driver for each vehicle, or null when there aren't enough. Those who come first are asked first, and give up
 * their vehicle for another one when someone else can only take theirs.
 */
export function matchDrivers<Driver extends PlannerDriver>(
  vehicles: readonly VehicleClass[],
  drivers: readonly Driver[],
): Driver[] | null {
  const holders = new Map<number, Driver>();
  const findVehicle = (driver: Driver, visited: Set<number>): boolean => {
    const eligible = [...vehicles.keys()].filter(
      (vehicle) => !visited.has(vehicle) && canDriveVehicle(driver, vehicles[vehicle]!),
    );
    const free = eligible.find((vehicle) => !holders.has(vehicle));
    const taken =
      free ??
      eligible.find((vehicle) => {
        if (visited.has(vehicle)) return false;
        visited.add(vehicle);
        return findVehicle(holders.get(vehicle)!, visited);
      });
    if (taken === undefined) return false;
    holders.set(taken, driver);
    return true;
  };
  for (const driver of drivers) {
    if (findVehicle(driver, new Set()) && holders.size === vehicles.length) {
      return [...vehicles.keys()].map((vehicle) => holders.get(vehicle)!);
    }
  }
  return null;
}
