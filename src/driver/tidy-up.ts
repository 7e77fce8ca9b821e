import { pendingEvents, viewTrips } from "./days";
import { draftPhotoIds, draftScopeOf, pruneDrafts } from "./drafts";
import { type DriverQueue, type DriverStorage } from "./outbox";
import { type PhotoFiles } from "./photo-files";
import { type DriverSnapshot } from "./types";

interface Belongings {
  subject: string;
  sql: DriverStorage["sql"];
  queue: Pick<DriverQueue, "queuedPhotoIds">;
  files: Pick<PhotoFiles, "remove" | "sweepPhotoFiles">;
  now: number;
}

/** Deletes the drafts of stops that are closed, and their photos unless those are on their way. */
export async function tidyDrafts(
  { days, pending }: Pick<DriverSnapshot, "days" | "pending">,
  { subject, sql, queue, files, now }: Belongings,
): Promise<void> {
  const steps = pendingEvents(pending);
  const loaded = Object.values(days).filter(({ fresh }) => fresh);
  const trips = loaded.flatMap((day) => viewTrips(day, steps) ?? []);
  const dropped = await pruneDrafts(sql, subject, draftScopeOf(trips), now);
  if (dropped.length === 0) return;
  const needed = await neededPhotoIds({ sql, queue });
  for (const { clientId, uri } of dropped) {
    if (!needed.has(clientId)) await files.remove(uri).catch(() => undefined);
  }
}

/** Deletes the photos that neither a draft nor the outbox knows. */
export async function sweepPhotos({ sql, queue, files, now }: Omit<Belongings, "subject">): Promise<void> {
  await files.sweepPhotoFiles(await neededPhotoIds({ sql, queue }), now);
}

/** Both are read at once: saving a form, or taking that back, moves its photos from one to the other. */
async function neededPhotoIds({ sql, queue }: Pick<Belongings, "sql" | "queue">): Promise<Set<string>> {
  const [queued, drafted] = await Promise.all([queue.queuedPhotoIds(), draftPhotoIds(sql)]);
  return new Set([...queued, ...drafted]);
}
