/*
 * Checks what a salesman's customer book sends and receives: a page of customers, one customer in
 * detail, competitors and confirmed shop photos. A query may carry a cursor, and the answer offers
 * the next one until there are no more pages. The detail extends the list's customer with sites
 * and short lists of visits, quotations and delivery requests. Those short records are schemas of
 * their own, so they can be checked apart from the customer.
 */
import * as z from "zod";
import { CustomerSiteSchema, SalesContactFields } from "../../delivery/sites.ts";
import { calendarDate, offsetDateTime, trimmedText, uuid } from "../../fields.ts";
import { ShopKnownSchema } from "../visits/shop-facts.ts";
import { DEBT_LIGHTS } from "./debt.ts";
import { QUOTATION_STATUSES } from "./quotation-rules.ts";
import { named, pageAnswer, pageQuery } from "./record-fields.ts";
import { DELIVERY_REQUEST_STATUSES } from "./request-rules.ts";

/**
 * `asOf` may be null, but the key must be there.
 */
export const DebtLightSchema = z.object({ light: z.enum(DEBT_LIGHTS), asOf: calendarDate.nullable() });

/** A day, ":" and an id: where the next page begins. */
const cursor = z
  .string()
  .refine(
    (text) =>
      calendarDate.safeParse(text.slice(0, 10)).success &&
      text[10] === ":" &&
      uuid.safeParse(text.slice(11)).success,
    "Expected where the next page begins: YYYY-MM-DD:id",
  );

/**
 * `all` stays a string, so compare it with "true": the string "false" is truthy. A cursor is read
 * by position: characters 0 to 9 are the day, character 10 is the colon and the id starts at 11.
 * `cursor` follows the spread of `pageQuery`, so it would win over a key of the same name there.
 */
export const SalesCustomersQuerySchema = z.object({
  all: z.enum(["true", "false"]).optional(),
  q: trimmedText(0, 200).optional(),
  ...pageQuery,
  cursor: cursor.optional(),
});
export type SalesCustomersQuery = z.infer<typeof SalesCustomersQuerySchema>;

/**
 * Most details may be null, as a customer can lack a city, a position or a sale. `districtEn` may
 * even be left out, so test it for both null and undefined.
 */
export const SalesCustomerSchema = z.object({
  book: z.enum(["mine", "shared"]),
  bookOwner: z.object({ name: z.string(), nameEn: z.string().nullable() }).nullable(),
  customerNo: z.string(),
  ...named,
  city: z.string().nullable(),
  district: z.string().nullable(),
  districtEn: z.string().nullish(),
  street: z.string().nullable(),
  receivers: SalesContactFields.receivers,
  mobile: z.string().nullable(),
  lat: z.number().nullable(),
  lng: z.number().nullable(),
  lastVisitAt: offsetDateTime.nullable(),
  lastSaleOn: calendarDate.nullable(),
  debt: DebtLightSchema,
  known: ShopKnownSchema,
});
export type SalesCustomer = z.infer<typeof SalesCustomerSchema>;

/**
 * `nextCursor` is only checked as a string here. Its day and id are tested when it comes back in a
 * query.
 */
export const SalesCustomersSchema = z.object({
  customers: z.array(SalesCustomerSchema),
  nextCursor: z.string().nullish(),
  ...pageAnswer,
});
export type SalesCustomers = z.infer<typeof SalesCustomersSchema>;

export const SalesVisitSchema = z.object({
  id: uuid,
  visitDate: calendarDate,
  visitTime: z.string().nullable(),
  outcome: z.string().nullable(),
  deal: z.boolean().nullable(),
  nextAction: z.string().nullable(),
  nextActionDate: calendarDate.nullable(),
});
export type SalesVisit = z.infer<typeof SalesVisitSchema>;

export const QuotationSummarySchema = z.object({
  id: uuid,
  number: z.string(),
  status: z.enum(QUOTATION_STATUSES),
  validUntil: calendarDate,
  totalIncl: z.number(),
  visitDate: calendarDate.nullable(),
  createdAt: offsetDateTime,
});
export type QuotationSummary = z.infer<typeof QuotationSummarySchema>;

export const DeliveryRequestSummarySchema = z.object({
  id: uuid,
  number: z.string(),
  status: z.enum(DELIVERY_REQUEST_STATUSES),
  requestedDate: calendarDate.nullable(),
  createdAt: offsetDateTime,
});
export type DeliveryRequestSummary = z.infer<typeof DeliveryRequestSummarySchema>;

/**
 * The limits reject a longer list and don't shorten it, so whoever builds the answer must cut the
 * visits, quotations and requests to 5 each beforehand.
 */
export const SalesCustomerDetailSchema = SalesCustomerSchema.extend({
  sites: z.array(CustomerSiteSchema).max(200),
  recentVisits: z.array(SalesVisitSchema).max(5),
  quotations: z.array(QuotationSummarySchema).max(5),
  requests: z.array(DeliveryRequestSummarySchema).max(5),
});
export type SalesCustomerDetail = z.infer<typeof SalesCustomerDetailSchema>;

export const SALES_COMPETITORS_MAX = 20;
export const SalesCompetitorsSchema = z.object({
  competitors: z.array(z.string()).max(SALES_COMPETITORS_MAX),
});
export type SalesCompetitors = z.infer<typeof SalesCompetitorsSchema>;

export const SHOP_PHOTOS_PER_SHOP = 6;
/**
 * `clientId` and `shopClientId` are two separate ids, and both are required. `bytes` must be a
 * whole number, while `confirmedAt` may be any string.
 */
export const ShopPhotoConfirmSchema = z.object({
  clientId: uuid,
  shopClientId: uuid,
  bytes: z.int(),
  confirmedAt: z.string(),
});
export type ShopPhotoConfirm = z.infer<typeof ShopPhotoConfirmSchema>;
