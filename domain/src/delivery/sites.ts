import * as z from "zod";
import { withoutDirectionMarks } from "../direction-marks.ts";
import {
  afterFields,
  codeText,
  count,
  latitude,
  longitude,
  queryNumber,
  reportBroken,
  trimmedText,
  uuid,
} from "../fields.ts";
import { SiteAddressSchema } from "./site-address.ts";
import { StopContactSchema } from "./trips.ts";
import { CONTACT_ROLES, PIN_SOURCES, PROJECT_STATUSES } from "./vocabulary.ts";

const text = z.string().nullable();
const optionalText = z.string().nullish();

export const SalesReceiverSchema = z.object({
  id: uuid,
  siteId: uuid,
  name: z.string(),
  nameEn: optionalText,
  mobile: z.string(),
});
export type SalesReceiver = z.infer<typeof SalesReceiverSchema>;

/** What sales records add to a customer. */
export const SalesContactFields = {
  mobile: optionalText,
  receivers: z.array(SalesReceiverSchema).optional(),
};

export const SiteContactSchema = z.object({
  id: uuid,
  /** Null for a contact of the customer as a whole. */
  siteId: uuid.nullable(),
  ...StopContactSchema.omit({ id: true }).shape,
  notes: text,
  isActive: z.boolean(),
});
export type SiteContact = z.infer<typeof SiteContactSchema>;

export const CustomerProjectSchema = z.object({
  id: uuid,
  name: z.string(),
  nameEn: optionalText,
  status: z.enum(PROJECT_STATUSES),
  notes: text,
  sites: count,
});
export type CustomerProject = z.infer<typeof CustomerProjectSchema>;

export const CustomerSiteSchema = z.object({
  id: uuid,
  customerNo: z.string(),
  projectId: uuid.nullable(),
  projectName: text,
  projectNameEn: optionalText,
  label: z.string(),
  nameEn: optionalText,
  fromNationalAddress: z.boolean(),
  address: SiteAddressSchema,
  addressText: text,
  lat: z.number().nullable(),
  lng: z.number().nullable(),
  pinSource: z.enum(PIN_SOURCES).nullable(),
  pinAccuracyM: z.number().nullable(),
  accessNotes: text,
  curbNotes: text,
  isActive: z.boolean(),
  contacts: z.array(SiteContactSchema).max(50),
});
export type CustomerSite = z.infer<typeof CustomerSiteSchema>;

/** Everything that dispatch keeps for one customer. */
export const CustomerSitesSchema = z.object({
  customer: z.object({
    customerNo: z.string(),
    name: z.string(),
    nameEn: optionalText,
    mobile: text,
    address: SiteAddressSchema,
    hasNationalAddress: z.boolean(),
  }),
  projects: z.array(CustomerProjectSchema).max(200),
  sites: z.array(CustomerSiteSchema).max(200),
  contacts: z.array(SiteContactSchema).max(100),
});
export type CustomerSites = z.infer<typeof CustomerSitesSchema>;

export const DispatchCustomerSchema = z.object({
  customerNo: z.string(),
  name: z.string(),
  nameEn: optionalText,
  city: text,
  district: text,
  districtEn: optionalText,
  sites: count,
});
export type DispatchCustomer = z.infer<typeof DispatchCustomerSchema>;

export const DispatchCustomersSchema = z.object({ customers: z.array(DispatchCustomerSchema).max(50) });
export type DispatchCustomers = z.infer<typeof DispatchCustomersSchema>;

export const LocationPinSchema = z.strictObject({ lat: latitude, lng: longitude });
export type LocationPin = z.infer<typeof LocationPinSchema>;

const optionalNote = trimmedText(0, 500).nullish();

const siteFields = {
  projectId: uuid.nullish(),
  city: trimmedText(0, 80).nullish(),
  district: trimmedText(0, 80).nullish(),
  street: trimmedText(0, 120).nullish(),
  buildingNo: trimmedText(0, 10).nullish(),
  additionalNo: trimmedText(0, 10).nullish(),
  postalCode: trimmedText(0, 10).nullish(),
  shortAddress: trimmedText(0, 12).nullish(),
  addressText: optionalNote,
  lat: latitude.nullish(),
  lng: longitude.nullish(),
  accessNotes: optionalNote,
  curbNotes: optionalNote,
};

const GIVE_BOTH = "Give both latitude and longitude, or neither";

export const SiteCreateSchema = z
  .strictObject({ customerNo: codeText, label: trimmedText(1, 120), ...siteFields })
  .refine(({ lat, lng }) => (lat == null) === (lng == null), {
    error: GIVE_BOTH,
    path: ["lng"],
    ...afterFields,
  });
export type SiteCreate = z.infer<typeof SiteCreateSchema>;

export const SiteUpdateSchema = z
  .strictObject({ label: trimmedText(1, 120).optional(), ...siteFields, isActive: z.boolean().optional() })
  .superRefine(
    reportBroken<{ lat?: number | null; lng?: number | null }>([
      {
        field: "lng",
        message: "Change latitude and longitude together",
        broken: ({ lat, lng }) => (lat === undefined) !== (lng === undefined),
      },
      {
        field: "lng",
        message: GIVE_BOTH,
        broken: ({ lat, lng }) => lat !== undefined && (lat === null) !== (lng === null),
      },
    ]),
    afterFields,
  );
export type SiteUpdate = z.infer<typeof SiteUpdateSchema>;

export const SiteGeocodeQuerySchema = z.object({ replace: z.enum(["true", "false"]).optional() });
export type SiteGeocodeQuery = z.infer<typeof SiteGeocodeQuerySchema>;

export const ProjectCreateSchema = z.strictObject({
  customerNo: codeText,
  name: trimmedText(1, 120),
  notes: optionalNote,
});
export type ProjectCreate = z.infer<typeof ProjectCreateSchema>;

export const ProjectUpdateSchema = z.strictObject({
  name: trimmedText(1, 120).optional(),
  status: z.enum(PROJECT_STATUSES).optional(),
  notes: optionalNote,
});
export type ProjectUpdate = z.infer<typeof ProjectUpdateSchema>;

const isMobile = (text: string) => /^\+?[0-9\s-]{8,20}$/.test(withoutDirectionMarks(text));

/** A mobile number, kept as typed. */
const mobile = z.string().trim().max(20).refine(isMobile, "Invalid mobile number").nullish();

export const ContactCreateSchema = z.strictObject({
  customerNo: codeText,
  siteId: uuid.nullish(),
  name: trimmedText(1, 80),
  role: z.enum(CONTACT_ROLES),
  mobile,
  canSign: z.boolean().default(true),
  notes: trimmedText(0, 300).nullish(),
});
export type ContactCreate = z.infer<typeof ContactCreateSchema>;

export const ContactUpdateSchema = z.strictObject({
  siteId: uuid.nullish(),
  name: trimmedText(1, 80).optional(),
  role: z.enum(CONTACT_ROLES).optional(),
  mobile,
  canSign: z.boolean().optional(),
  notes: trimmedText(0, 300).nullish(),
  isActive: z.boolean().optional(),
});
export type ContactUpdate = z.infer<typeof ContactUpdateSchema>;

export const DispatchCustomersQuerySchema = z.object({
  q: trimmedText(0, 80).optional(),
  limit: queryNumber(z.int().min(1).max(50)).default(20),
});
export type DispatchCustomersQuery = z.infer<typeof DispatchCustomersQuerySchema>;

export const CustomerNoParamsSchema = z.object({ customerNo: codeText });
export const LocationCodeParamsSchema = z.object({ code: codeText });
export const IdParamsSchema = z.object({ id: uuid });
