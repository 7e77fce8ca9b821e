/*
 * Holds the rules of the form for a failed stop: its stored shape, the evidence that a reason
 * calls for, the first gap to fill and the step's body. `failMissing` takes its needs from
 * `failEvidence`, while `failureBody` checks nothing but the reason, so a body alone doesn't prove
 * the evidence complete.
 */
import { type TripDetail, type TripStop } from "@tarvo/domain/delivery/trips";
import { STOP_FAILURE_REASONS, type StopFailureReason } from "@tarvo/domain/delivery/vocabulary";
import { z } from "zod";
import { type FormBody } from "./steps";

/**
 * An empty reason means that none is chosen yet. An unreadable `lateReason` is dropped, so it
 * doesn't cost the driver the rest of a stored draft.
 */
export const FailFormSchema = z.object({
  reason: z.enum(["", ...STOP_FAILURE_REASONS]),
  note: z.string(),
  lateReason: z.string().optional().catch(undefined),
});
export type FailForm = z.infer<typeof FailFormSchema>;

type Need = "required" | "optional";

/** Which reasons need a photo: all that a photo can prove. */
const PHOTO: Record<StopFailureReason, Need> = {
  customer_absent: "optional",
  no_receiver: "optional",
  site_closed: "required",
  wrong_address: "optional",
  no_access: "required",
  curb_blocked: "required",
  asked_inside: "optional",
  refused: "optional",
  damaged: "required",
  other: "optional",
};

export function failEvidence(reason: FailForm["reason"]): { photo: Need; note: Need } {
  return { photo: reason ? PHOTO[reason] : "optional", note: reason === "other" ? "required" : "optional" };
}

/** The first thing that the driver still has to give. */
export function failMissing({ reason, note }: FailForm, photos: number): "reason" | "photo" | "note" | null {
  // The order sets what is asked first. For `other` with no photo and a note of blanks, the photo
  // is optional and the answer is "note".
  const needed = failEvidence(reason);
  if (reason === "") return "reason";
  if (needed.photo === "required" && photos === 0) return "photo";
  return needed.note === "required" && note.trim() === "" ? "note" : null;
}

/** The failure as the driver filled it in; null without a reason. */
export function failureBody({
  trip,
  stop,
  form,
}: {
  trip: Pick<TripDetail, "id">;
  stop: Pick<TripStop, "id">;
  form: FailForm;
}): FormBody<"stop.failed"> | null {
  if (form.reason === "") return null;
  // Blank text counts as not given: the note becomes null and `lateReason` undefined.
  return {
    type: "stop.failed",
    tripId: trip.id,
    stopId: stop.id,
    reason: form.reason,
    note: form.note.trim() || null,
    lateReason: form.lateReason?.trim() || undefined,
  };
}
