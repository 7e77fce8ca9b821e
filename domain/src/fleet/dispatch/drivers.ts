import { type VehicleClass } from "../../delivery/vocabulary.ts";
import { type Role } from "../../foundation/roles.ts";

export interface PlannerDriver {
  code: string;
  role: Role;
  /** Null for any class. */
  classes: readonly VehicleClass[] | null;
  recentTrips: number;
}

/** Anyone may take the sedan; the rest is for drivers. */
export function canDriveVehicle(
  { role, classes }: Pick<PlannerDriver, "role" | "classes">,
  vehicleClass: VehicleClass,
): boolean {
  return (
    (role === "driver" || vehicleClass === "sedan") && (classes === null || classes.includes(vehicleClass))
  );
}
