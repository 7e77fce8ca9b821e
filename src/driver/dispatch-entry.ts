import {
  DISPATCH_CONTACT_TTL_MS,
  type DispatchContact,
  DispatchContactSchema,
} from "@tarvo/domain/delivery/desk";
import { z } from "zod";
import { readRecord } from "../services/sql/stored-record";

const DispatchContactEntrySchema = z.object({
  subject: z.string(),
  trip: z.string(),
  contact: DispatchContactSchema,
  /** When the contact was asked for; epoch ms. */
  at: z.number(),
});

/** The dispatcher on duty for a driver's trip, as last told by the server. */
export type DispatchContactEntry = z.infer<typeof DispatchContactEntrySchema>;

/**
 * The entry to store for a contact. It counts until `validUntil`, but no longer than `validForMs` from the asking on,
 * since the phone's clock may be wrong.
 */
export function dispatchEntry(
  subject: string,
  trip: string,
  contact: DispatchContact,
  at: number,
): DispatchContactEntry {
  const until = Math.min(Date.parse(contact.validUntil ?? ""), at + contact.validForMs);
  const validUntil = Number.isNaN(until) ? null : new Date(until).toISOString();
  return { subject, trip, contact: { ...contact, validUntil }, at };
}

export function validDispatchEntry(
  entry: DispatchContactEntry,
  subject: string,
  trip: string,
  now: number,
): boolean {
  const isTheirs = entry.subject === subject && entry.trip === trip;
  return isTheirs && Boolean(entry.contact.dutyId) && entry.at <= now && now < dispatchEntryEnd(entry);
}

/** When the contact stops being of use; epoch ms. */
export function dispatchEntryEnd({ at, contact }: DispatchContactEntry): number {
  const until = Date.parse(contact.validUntil ?? "");
  return Number.isNaN(until) ? at : Math.min(at + DISPATCH_CONTACT_TTL_MS, until);
}

/** What was stored, if it still serves this driver on this trip. */
export function offlineDispatchEntry(
  text: string | null,
  subject: string,
  trip: string,
  now: number,
): DispatchContactEntry | null {
  const entry = readRecord(DispatchContactEntrySchema, text);
  return entry && validDispatchEntry(entry, subject, trip, now) ? entry : null;
}
