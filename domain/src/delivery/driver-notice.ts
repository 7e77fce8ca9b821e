import * as z from "zod";
import { uuid } from "../fields.ts";

/** The notice that a driver reads before duty tracking starts. */
export const DRIVER_NOTICE_VERSION = "driver-duty-2026-12-05-v4";

export const DriverNoticeChoiceSchema = z.strictObject({
  clientId: uuid,
  /** Choices under earlier versions may still wait on a phone. */
  noticeVersion: z.enum([
    "driver-duty-2026-11-29",
    "driver-duty-2026-11-29-v2",
    "driver-duty-2026-11-29-v3",
    DRIVER_NOTICE_VERSION,
  ]),
  locale: z.enum(["ar", "en", "ur", "bn"]),
  choice: z.enum(["read", "not_now"]),
  occurredAt: z.iso.datetime({ offset: true, precision: 3 }),
});
export type DriverNoticeChoice = z.infer<typeof DriverNoticeChoiceSchema>;

export const DriverNoticeAckSchema = z.strictObject({ clientId: uuid });
export type DriverNoticeAck = z.infer<typeof DriverNoticeAckSchema>;
