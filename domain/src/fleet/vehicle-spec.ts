import * as z from "zod";

/** What a vehicle's bed carries and how far a load may stand out of it. */
export const VehicleSpecSchema = z.object({
  payloadKg: z.number(),
  bedLengthCm: z.number(),
  bedWidthCm: z.number(),
  bedHeightCm: z.number(),
  overhangCm: z.number(),
});
export type VehicleSpec = z.infer<typeof VehicleSpecSchema>;
