import { VisitCaptureSchema } from "@tarvo/domain/sales/visits/visit-capture";
import { z } from "zod";
import { fallBackTo } from "../async/ignore";
import { type KvStore } from "../services/sql/key-value";
import { readRecord } from "../services/sql/stored-record";
import { type Arrival, VisitFormSchema } from "./visit-capture";

const DRAFT_KEY = "draft";
const DRAFT_MAX_AGE_MS = 12 * 3_600_000;

const VisitDraftSchema = z
  .object({
    arrival: z.custom<Arrival>(isArrival),
    customer: z.object({ customerNo: z.string(), nameAr: z.string(), nameEn: z.string().nullable() }),
    form: VisitFormSchema,
  })
  .refine(({ arrival, customer }) => arrival.customerNo === customer.customerNo);

/** A visit in progress, kept so that it outlives the app's process. */
export type VisitDraft = z.infer<typeof VisitDraftSchema>;

/** The representative's visit in progress, unless it is damaged or began too long ago. */
export async function loadDraft(kv: KvStore, now: number): Promise<VisitDraft | null> {
  const draft = readRecord(VisitDraftSchema, await kv.get(DRAFT_KEY).catch(fallBackTo(null)));
  return draft && now - Date.parse(draft.arrival.startedAt) <= DRAFT_MAX_AGE_MS ? draft : null;
}

export function saveDraft(kv: KvStore, draft: VisitDraft): Promise<void> {
  return kv.set(DRAFT_KEY, JSON.stringify(draft));
}

export function clearDraft(kv: KvStore): Promise<void> {
  return kv.set(DRAFT_KEY, "");
}

/** An arrival is sound when a visit that ended at once would be. */
function isArrival(value: unknown): boolean {
  if (value === null || typeof value !== "object") return false;
  const startedAt = "startedAt" in value ? value.startedAt : null;
  return VisitCaptureSchema.safeParse({
    ...value,
    endedAt: startedAt,
    outcome: "draft",
    deal: false,
    quotationNo: null,
    notes: "",
    nextAction: "none",
    nextActionDate: null,
  }).success;
}
