import * as z from "zod";
import { calendarDate, count, utcDateTime, uuid } from "../fields.ts";
import { DriverNoticeChoiceSchema } from "./driver-notice.ts";

const optionalText = z.string().nullish();

/** A driver's stored choice. */
export const DriverNoticeReceiptSchema = DriverNoticeChoiceSchema.omit({ clientId: true }).extend({
  noticeVersion: z.string(),
  receivedAt: utcDateTime.nullable(),
  holdOnly: z.boolean(),
  driverName: z.string(),
  driverNameEn: optionalText,
  driverCode: z.string(),
});
export type DriverNoticeReceipt = z.infer<typeof DriverNoticeReceiptSchema>;

export const DriverNoticePageSchema = z.object({
  receipts: z.array(DriverNoticeReceiptSchema),
  nextCursor: z.string().nullable(),
});
export type DriverNoticePage = z.infer<typeof DriverNoticePageSchema>;

/** One period of a driver's employment. */
export const DriverEmploymentSchema = z.object({
  id: uuid,
  employeeId: uuid,
  employeeName: z.string(),
  employeeNameEn: optionalText,
  employeeCode: z.string(),
  startedOn: calendarDate.nullable(),
  endedOn: calendarDate.nullable(),
  legalHold: z.boolean(),
});
export type DriverEmployment = z.infer<typeof DriverEmploymentSchema>;

export const DriverEmploymentListSchema = z.object({
  periods: z.array(DriverEmploymentSchema),
  unattributedAttendanceCount: count,
});
export type DriverEmploymentList = z.infer<typeof DriverEmploymentListSchema>;

/** Who is or may be allowed to review notice records. */
export const DriverNoticeReviewersSchema = z.object({
  users: z.array(
    z.object({
      id: uuid,
      name: z.string(),
      nameEn: optionalText,
      granted: z.boolean(),
      eligible: z.boolean().default(true),
    }),
  ),
});
export type DriverNoticeReviewers = z.infer<typeof DriverNoticeReviewersSchema>;

export const DriverNoticeAccessSchema = z.object({ canReview: z.boolean(), canManage: z.boolean() });
export type DriverNoticeAccess = z.infer<typeof DriverNoticeAccessSchema>;

/** Attendance that belongs to no employment period yet. */
export const DriverUnlinkedAttendancePageSchema = z.object({
  intervals: z.array(
    z.object({
      id: uuid,
      accountName: z.string().nullable(),
      accountNameEn: optionalText,
      branch: z.string(),
      startedAt: z.string(),
      endedAt: z.string(),
    }),
  ),
  nextCursor: uuid.nullable(),
});
export type DriverUnlinkedAttendancePage = z.infer<typeof DriverUnlinkedAttendancePageSchema>;

/** Employees to whom such attendance may be linked. */
export const DriverEmploymentCandidatesSchema = z.object({
  employees: z.array(z.object({ id: uuid, code: z.string(), name: z.string(), nameEn: optionalText })),
});
export type DriverEmploymentCandidates = z.infer<typeof DriverEmploymentCandidatesSchema>;
