import * as z from "zod";
import { calendarDate, count, utcDateTime, uuid } from "../../fields.ts";
import { ShortfallResolutionSchema } from "./delivery-requests.ts";
import { SUPPLIER_DELIVERY_STATUSES } from "./delivery-rules.ts";
import { employeeReference, locationReference } from "./references.ts";

export const MY_LATE_WORK_LIMIT = 50;

export const SupplierDeliveryStatusSchema = z.enum(SUPPLIER_DELIVERY_STATUSES);

/** The people who have to act, and their level; null when nobody at the level reached or above has the duty. */
export const DeliveryAnswerableSchema = z.strictObject({
  level: z.int().nullable(),
  people: z.array(employeeReference),
});
export type DeliveryAnswerable = z.infer<typeof DeliveryAnswerableSchema>;

export const SupplierDeliveryLineSchema = z.strictObject({
  lineNo: z.int().min(1),
  itemCode: z.string().nullable(),
  description: z.string(),
  unit: z.string().nullable(),
  invoicedQty: z.number(),
  unitPrice: z.number().nullish(),
  /** Null until the line is counted. */
  receivedQty: z.number().nullable(),
  shortQty: z.number(),
  overQty: z.number(),
  resolution: ShortfallResolutionSchema.nullable(),
  resolutionRef: z.string().nullable(),
  resolutionNote: z.string().nullable(),
  resolvedAt: utcDateTime.nullable(),
  resolvedBy: z.string().nullable(),
  resolvedByEn: z.string().nullish(),
});
export type SupplierDeliveryLine = z.infer<typeof SupplierDeliveryLineSchema>;

const supplier = z.strictObject({
  code: z.string(),
  name: z.string().nullable(),
  nameEn: z.string().nullish(),
});

const erpDocument = z.strictObject({
  docNumber: z.string(),
  docDate: calendarDate,
  totalIncl: z.number(),
});

/** The supplier's invoice in the ERP; without a total on the delivery there is nothing to look for. */
const onyxInvoice = z.strictObject({
  state: z.enum(["entered", "waiting", "late", "needs_total"]),
  bill: erpDocument.nullable(),
  /** The last day that the imported invoices cover. */
  asOf: calendarDate.nullable(),
  answerable: DeliveryAnswerableSchema.nullable(),
});

const onyxCredit = z.strictObject({
  creditNote: z.string(),
  expected: z.number().nullable(),
  state: z.enum(["entered", "waiting", "late"]),
  ret: erpDocument.nullable(),
  /** The last day that the imported returns cover. */
  asOf: calendarDate.nullable(),
  answerable: DeliveryAnswerableSchema.nullable(),
});

const clockFields = { dueAt: utcDateTime, late: z.boolean(), level: z.int() };

export const SupplierDeliverySchema = z.strictObject({
  id: uuid,
  location: locationReference,
  supplier,
  arrivedAt: utcDateTime,
  receivedBy: employeeReference.nullable(),
  recordedBy: z.string().nullable(),
  recordedByEn: z.string().nullish(),
  deliveryNoteNo: z.string().nullable(),
  supplierInvoiceNo: z.string().nullable(),
  invoiceTotalIncl: z.number().nullish(),
  onyxInvoice: onyxInvoice.nullable(),
  onyxCredits: z.array(onyxCredit),
  hasInvoiceFile: z.boolean(),
  /** Whether the viewer may enter or correct the invoice. */
  canEditInvoice: z.boolean().optional(),
  cartonsOnNote: z.number().nullable(),
  cartonsCounted: z.number().nullable(),
  status: SupplierDeliveryStatusSchema,
  checkDueAt: utcDateTime,
  checkedAt: utcDateTime.nullable(),
  checkedBy: z.string().nullable(),
  checkedByEn: z.string().nullish(),
  checkedLate: z.boolean(),
  settledAt: utcDateTime.nullable(),
  note: z.string().nullable(),
  cancelReason: z.string().nullable(),
  clock: z
    .strictObject({ kind: z.enum(["check", "claim"]), ...clockFields, answerable: DeliveryAnswerableSchema })
    .nullable(),
  lines: z.array(SupplierDeliveryLineSchema),
  createdAt: utcDateTime,
  updatedAt: utcDateTime,
});
export type SupplierDelivery = z.infer<typeof SupplierDeliverySchema>;

/**
 * A delivery for the dispatch workspace, which sees no money, notes or files. It lists what may be seen, so that
 * a field added to deliveries stays hidden there.
 */
export const DispatchReceivingSchema = SupplierDeliverySchema.pick({
  id: true,
  location: true,
  supplier: true,
  arrivedAt: true,
  receivedBy: true,
  recordedBy: true,
  recordedByEn: true,
  deliveryNoteNo: true,
  supplierInvoiceNo: true,
  canEditInvoice: true,
  cartonsOnNote: true,
  cartonsCounted: true,
  status: true,
  checkDueAt: true,
  checkedAt: true,
  checkedBy: true,
  checkedByEn: true,
  checkedLate: true,
  settledAt: true,
  clock: true,
  createdAt: true,
  updatedAt: true,
})
  .extend({
    note: z.null(),
    cancelReason: z.null(),
    hasInvoiceFile: z.literal(false),
    onyxInvoice: z.null(),
    onyxCredits: z.tuple([]),
    lines: z.array(
      SupplierDeliveryLineSchema.pick({
        lineNo: true,
        itemCode: true,
        description: true,
        unit: true,
        invoicedQty: true,
        receivedQty: true,
        shortQty: true,
        overQty: true,
        resolutionRef: true,
        resolvedAt: true,
        resolvedBy: true,
        resolvedByEn: true,
      })
        .extend({ resolution: z.literal("arrived").nullable(), resolutionNote: z.null() })
        .strip(),
    ),
  })
  .strip();
export type DispatchReceiving = z.infer<typeof DispatchReceivingSchema>;

/** What one person is late with, in whatever workspace they work. */
export const MyLateWorkSchema = z.strictObject({
  items: z
    .array(
      z.strictObject({
        id: uuid,
        location: locationReference,
        supplier,
        /** The credit note whose purchase return is missing. */
        creditNote: z.string().optional(),
        clock: z.strictObject({
          kind: z.enum(["check", "claim", "purchase_invoice", "purchase_return"]),
          ...clockFields,
        }),
      }),
    )
    .max(MY_LATE_WORK_LIMIT),
});
export type MyLateWork = z.infer<typeof MyLateWorkSchema>;

export const SupplierDeliveryListSchema = z.strictObject({
  items: z.array(SupplierDeliverySchema),
  /** The last days that the ERP's imported invoices and returns cover. */
  asOf: calendarDate.nullable(),
  creditAsOf: calendarDate.nullable(),
  total: count,
  nextOffset: count.nullable(),
  counts: z.strictObject({
    awaitingCheck: z.int(),
    lateChecks: z.int(),
    short: z.int(),
    lateClaims: z.int(),
    lateInvoices: z.int(),
    lateCredits: z.int(),
  }),
});
export type SupplierDeliveryList = z.infer<typeof SupplierDeliveryListSchema>;

export const ReceivingSupplierListSchema = z.strictObject({
  items: z
    .array(z.strictObject({ code: z.string(), name: z.string(), nameEn: z.string().nullish() }))
    .max(20),
});
export type ReceivingSupplierList = z.infer<typeof ReceivingSupplierListSchema>;
