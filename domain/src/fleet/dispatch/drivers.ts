import { type VehicleClass } from "../../delivery/vocabulary.ts";
import { type Role } from "../../foundation/roles.ts";

export interface PlannerDriver {
  code: string;
  role: Role;
  /** The classes of vehicles that the driver may drive; null for all. */
  classes: readonly VehicleClass[] | null;
  recentTrips: number;
}

/**
 * Whether somebody may drive a vehicle: anyone may take a sedan, only drivers the rest, and nobody a class that isn't
 * among the own `classes`.
 */
export function canDriveVehicle(
  { role, classes }: Pick<PlannerDriver, "role" | "classes">,
  vehicleClass: VehicleClass,
): boolean {
  return (
    (role === "driver" || vehicleClass === "sedan") && (classes === null || classes.includes(vehicleClass))
  );
}
