import { type SignatureStrokes } from "@tarvo/domain/delivery/signature";
import { type StopContact, type TripDetail, type TripStop } from "@tarvo/domain/delivery/trips";
import { CONTACT_ROLES, NO_PHOTO_REASONS, NO_SIGNATURE_REASONS } from "@tarvo/domain/delivery/vocabulary";
import { displayName } from "@tarvo/domain/foundation/names";
import { z } from "zod";
import { type FormBody } from "./steps";

/** The value of `who` when the receiver is not on the stop's call list. */
export const OTHER_RECEIVER = "other-person";
const RECEIVER_NAME_MAX = 80;

/** A new field needs a default: without one, forms that were half filled before an update are lost. */
export const DeliverFormSchema = z.object({
  /** A contact's id or `OTHER_RECEIVER`. */
  who: z.string(),
  otherName: z.string(),
  otherRole: z.enum(CONTACT_ROLES),
  /** Whether to keep the other person as a contact of the site. */
  saveOther: z.boolean(),
  noPhoto: z.enum(["", ...NO_PHOTO_REASONS]),
  noSignature: z.enum(["", ...NO_SIGNATURE_REASONS]),
  partial: z.boolean(),
  notes: z.string(),
  lateReason: z.string().optional().catch(undefined),
});
export type DeliverForm = z.infer<typeof DeliverFormSchema>;

/** Whom the driver can call about a stop, each person once. */
export function callList({ receiver, contacts }: Pick<TripStop, "receiver" | "contacts">): StopContact[] {
  const everybody = receiver ? [receiver, ...contacts] : contacts;
  return everybody.filter(({ id }, index) => everybody.findIndex((other) => other.id === id) === index);
}

export function defaultReceiver(stop: TripStop): string {
  const likely = stop.receiver ?? callList(stop).find(({ canSign }) => canSign);
  return likely?.id ?? OTHER_RECEIVER;
}

export function emptyDeliverForm(stop: TripStop): DeliverForm {
  return {
    who: defaultReceiver(stop),
    otherName: "",
    otherRole: "receiver",
    saveOther: true,
    noPhoto: "",
    noSignature: "",
    partial: false,
    notes: "",
  };
}

export interface HandoverProgress {
  photo: "done" | "waived" | "todo";
  receiver: "done" | "todo";
  signature: "done" | "waived" | "todo";
  /** How many of photo, receiver and signature are settled. */
  done: number;
  complete: boolean;
}

export function handoverProgress(
  form: Pick<DeliverForm, "who" | "otherName" | "noPhoto" | "noSignature"> & {
    shots: number;
    strokes: SignatureStrokes | null;
  },
  /** Whether the chosen contact is on the stop's call list. */
  receiverKnown: boolean,
): HandoverProgress {
  const named = form.who === OTHER_RECEIVER ? form.otherName.trim() !== "" : receiverKnown;
  const items = {
    photo: evidenceState(form.shots > 0, form.noPhoto),
    receiver: named ? "done" : "todo",
    signature: evidenceState(Boolean(form.strokes?.length), form.noSignature),
  } as const;
  const done = Object.values(items).filter((state) => state !== "todo").length;
  return { ...items, done, complete: done === 3 };
}

/** The delivery as the driver filled it in; null while something is missing. */
export function deliveryBody({
  trip,
  stop,
  form,
  photoClientIds,
  strokes,
}: {
  trip: Pick<TripDetail, "id">;
  stop: TripStop;
  form: DeliverForm;
  photoClientIds: readonly string[];
  strokes: SignatureStrokes | null;
}): FormBody<"stop.delivered"> | null {
  const contact = callList(stop).find(({ id }) => id === form.who);
  const progress = handoverProgress({ ...form, shots: photoClientIds.length, strokes }, Boolean(contact));
  if (!progress.complete) return null;
  return {
    type: "stop.delivered",
    tripId: trip.id,
    stopId: stop.id,
    receiverName: (contact ? contactName(contact) : form.otherName.trim()).slice(0, RECEIVER_NAME_MAX),
    receiverRole: contact?.role ?? form.otherRole,
    receiverContactId: contact?.id ?? null,
    signature: progress.signature === "done" ? strokes : null,
    noSignatureReason: progress.signature === "done" ? null : form.noSignature || null,
    photoClientIds: [...photoClientIds],
    noPhotoReason: progress.photo === "done" ? null : form.noPhoto || null,
    partial: form.partial,
    notes: form.notes.trim() || null,
    lateReason: form.lateReason?.trim() || undefined,
    saveReceiver: !contact && stop.site !== null && form.saveOther,
  };
}

/** Some contacts are known by their English name only, some just by what they do. */
function contactName(contact: StopContact): string {
  return displayName(contact, "ar") || contact.role;
}

function evidenceState(given: boolean, waiver: string): "done" | "waived" | "todo" {
  if (given) return "done";
  return waiver ? "waived" : "todo";
}
