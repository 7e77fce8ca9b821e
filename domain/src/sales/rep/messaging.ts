/*
 * Checks requests that customers make by chat, from taking in the text through choosing a
 * department to sending the quotation. The customer's view is the small base, and the staff's case
 * extends it with routing, the assigned person and what the viewer may do. A case may sit in
 * "triage", but it can be routed only to a real department.
 */
import * as z from "zod";
import { codeText, trimmedText, utcDateTime, uuid } from "../../fields.ts";

export const MATERIAL_DEPARTMENTS = ["sanitary", "electrical", "plumbing", "materials"] as const;
/**
 * Leaves out "triage", so neither a routing nor `availableDepartments` can name it, although a
 * case's own `department` can.
 */
const department = z.enum(MATERIAL_DEPARTMENTS);

/** The department of a request; "triage" is for requests that aren't placed in one yet. */
export const WhatsAppDepartmentSchema = z.enum([...MATERIAL_DEPARTMENTS, "triage"]);

export const WhatsAppIntakeSchema = z.strictObject({
  clientId: uuid,
  customerNo: codeText,
  text: trimmedText(1, 2000),
});
export type WhatsAppIntake = z.infer<typeof WhatsAppIntakeSchema>;

export const WhatsAppRouteSchema = z.strictObject({ department });
export type WhatsAppRoute = z.infer<typeof WhatsAppRouteSchema>;

/**
 * The time is required, so that the sender's view can be compared with the quotation as it now
 * stands and a change made in between can be noticed.
 */
export const WhatsAppSendQuoteSchema = z.strictObject({
  quotationId: uuid,
  /** When the quotation was last changed, as the sender saw it. */
  expectedUpdatedAt: utcDateTime,
});
export type WhatsAppSendQuote = z.infer<typeof WhatsAppSendQuoteSchema>;

/**
 * The case inherits each field added here, but not the other way round. Keep staff details in the
 * case, or they become part of the customer's view.
 */
export const WhatsAppCustomerViewSchema = z.object({
  id: uuid,
  text: z.string(),
  customerName: z.string(),
  customerNameEn: z.string().nullish(),
  quotationId: uuid.nullable(),
  shareUrl: z.string().nullable(),
});
export type WhatsAppCustomerView = z.infer<typeof WhatsAppCustomerViewSchema>;

/** A customer's request by chat, from the message to the quotation. */
export const WhatsAppCaseSchema = WhatsAppCustomerViewSchema.extend({
  customerNo: z.string(),
  department: WhatsAppDepartmentSchema,
  routingMethod: z.enum(["catalogue", "claude", "triage", "manual"]),
  specialist: z.string().nullable(),
  specialistName: z.string().nullable(),
  specialistNameEn: z.string().nullish(),
  assignedTo: z.string().nullable(),
  status: z.enum(["open", "claimed", "quoted"]),
  canClaim: z.boolean(),
  canRoute: z.boolean(),
  availableDepartments: z.array(department).optional(),
  isMine: z.boolean(),
  isCustomer: z.boolean(),
  createdAt: z.string(),
  updatedAt: z.string(),
});
export type WhatsAppCase = z.infer<typeof WhatsAppCaseSchema>;

export const WhatsAppCaseListSchema = z.object({ cases: z.array(WhatsAppCaseSchema) });
export type WhatsAppCaseList = z.infer<typeof WhatsAppCaseListSchema>;
