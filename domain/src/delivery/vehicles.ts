import * as z from "zod";
import { afterFields, codeText, hasAnyField, trimmedText } from "../fields.ts";
import { VehicleSpecSchema } from "../fleet/vehicle-spec.ts";
import { EmployeeRefSchema, OriginLocationSchema, TruckRefSchema } from "./trips.ts";
import { ORIGIN_KINDS, VEHICLE_CLASSES } from "./vocabulary.ts";

/** Roles of employees whom dispatch may put on a trip or name as a vehicle's usual driver. */
export const TRIP_EMPLOYEE_ROLES = ["driver", "salesman"] as const;
export type TripEmployeeRole = (typeof TRIP_EMPLOYEE_ROLES)[number];

export const TripEmployeeSchema = EmployeeRefSchema.extend({ role: z.enum(TRIP_EMPLOYEE_ROLES) });
export type TripEmployee = z.infer<typeof TripEmployeeSchema>;

export const TripEmployeeOptionSchema = TripEmployeeSchema.extend({
  /** Whether the employee can sign in to the app. */
  hasAccount: z.boolean(),
});
export type TripEmployeeOption = z.infer<typeof TripEmployeeOptionSchema>;

export const VehicleSchema = TruckRefSchema.extend({
  isActive: z.boolean(),
  vehicleClass: z.enum(VEHICLE_CLASSES).nullable(),
  /** Null means no limit. */
  capacityLoads: z.number().nullable(),
  usualDriver: TripEmployeeSchema.nullable(),
  homeOrigin: OriginLocationSchema.nullable(),
  payloadKg: z.int().nullable(),
  bedLengthCm: z.int().nullable(),
  bedWidthCm: z.int().nullable(),
  bedHeightCm: z.int().nullable(),
  loadSpec: VehicleSpecSchema.nullable(),
});
export type Vehicle = z.infer<typeof VehicleSchema>;

export const VehiclesSchema = z.object({ vehicles: z.array(VehicleSchema).max(50) });
export type Vehicles = z.infer<typeof VehiclesSchema>;

/** What a dispatcher chooses from when planning a trip. */
export const DispatchOptionsSchema = z.object({
  drivers: z.array(TripEmployeeOptionSchema).max(200),
  trucks: z.array(VehicleSchema.omit({ isActive: true })).max(50),
  origin: OriginLocationSchema.nullable(),
  origins: z.array(OriginLocationSchema.extend({ kind: z.enum(ORIGIN_KINDS) })).max(50),
});
export type DispatchOptions = z.infer<typeof DispatchOptionsSchema>;

const capacityLoads = z.number().positive().max(99).nullish();
const sizeFields = {
  payloadKg: z.int().positive().max(40_000).nullish(),
  bedLengthCm: z.int().positive().max(1400).nullish(),
  bedWidthCm: z.int().positive().max(260).nullish(),
  bedHeightCm: z.int().positive().max(400).nullish(),
};

export const VehicleCreateSchema = z.strictObject({
  code: codeText,
  nameAr: trimmedText(1, 120),
  nameEn: trimmedText(1, 120),
  vehicleClass: z.enum(VEHICLE_CLASSES),
  capacityLoads,
  usualDriverCode: codeText.optional(),
  homeOriginCode: codeText.optional(),
  ...sizeFields,
});
export type VehicleCreate = z.infer<typeof VehicleCreateSchema>;

/** Null clears the usual driver or the home origin. */
export const VehicleUpdateSchema = z
  .strictObject({
    nameAr: trimmedText(1, 120).optional(),
    nameEn: trimmedText(1, 120).optional(),
    vehicleClass: z.enum(VEHICLE_CLASSES).optional(),
    capacityLoads,
    usualDriverCode: codeText.nullish(),
    homeOriginCode: codeText.nullish(),
    isActive: z.boolean().optional(),
    ...sizeFields,
  })
  .refine(hasAnyField, { error: "Provide at least one field", ...afterFields });
export type VehicleUpdate = z.infer<typeof VehicleUpdateSchema>;
