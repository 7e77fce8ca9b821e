import { VisitCaptureSchema } from "@tarvo/domain/sales/visits/visit-capture";
import { z } from "zod";
import { type ApiClient } from "../services/platform/api-client";
import { type KvStore } from "../services/sql/key-value";
import { type OutboxStore, type SyncOp } from "../services/sql/outbox";
import { createSyncQueue, type SyncQueue, type SyncQueueOptions } from "../services/sql/sync-queue";
import { SENT_FIELDS } from "./visit-capture";
import { visitRequest } from "./visit-request";
import { ownEntries } from "./visit-storage";

export interface VisitQueueOptions extends Omit<SyncQueueOptions, "send" | "store" | "kv"> {
  store: OutboxStore;
  kv: KvStore;
  /** The representative whose visits these are. */
  subject: string;
  client: ApiClient;
  /** The user to whom the stored token belongs now. */
  currentIdentity: () => Promise<string | null>;
}

export interface VisitQueue extends SyncQueue {
  /** Keeps a finished visit until the server has it; throws when it is not valid. */
  save(capture: z.input<typeof VisitCaptureSchema>): Promise<SyncOp>;
  /** This representative's visits that have not left yet. */
  pending(): Promise<SyncOp[]>;
  /** The numbers of the customers of those visits. */
  pendingCustomers(): Promise<string[]>;
}

/** A representative's finished visits on their way to the server. Nothing is ever given up. */
export function createVisitQueue(options: VisitQueueOptions): VisitQueue {
  const { store, kv, subject, client, currentIdentity, ...settings } = options;
  const isOwn = ({ payload }: SyncOp) => VisitPayloadSchema.safeParse(payload).data?.subject === subject;
  const pending = async () => (await store.listPending()).filter(isOwn);

  const queue = createSyncQueue({
    maxAttempts: Infinity,
    ...settings,
    store: {
      ...store,
      listPending: pending,
      pendingCount: async () => (await pending()).length,
    },
    kv: ownEntries(kv, subject),
    send: async (op) => {
      if ((await currentIdentity()) !== subject || !isOwn(op)) {
        throw new Error("Visit belongs to another session");
      }
      const { visit } = VisitPayloadSchema.parse(op.payload);
      await visitRequest(client, "/v1/visits", { method: "POST", json: sentVisit(visit) });
    },
  });

  return {
    ...queue,
    pending,
    pendingCustomers: async () =>
      (await pending()).map(({ payload }) => VisitPayloadSchema.parse(payload).visit.customerNo),
    save: async (capture) => {
      // Checked again without the fields that aren't sent, since a visit that is invalid without them could never be
      // sent.
      const visit = sentVisit(sentVisit(capture));
      return queue.enqueue({ kind: "visit.create", payload: { subject, visit } });
    },
  };
}

const VisitPayloadSchema = z.object({
  subject: z.string(),
  visit: z.looseObject({ customerNo: z.string() }),
});

function sentVisit(capture: unknown): Record<string, unknown> {
  const visit = VisitCaptureSchema.parse(capture);
  return Object.fromEntries(SENT_FIELDS.map((field) => [field, visit[field]]));
}
