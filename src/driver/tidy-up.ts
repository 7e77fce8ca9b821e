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
  // Read only now: a form that was saved in the meantime has queued its photos.
  const queued = await queue.queuedPhotoIds();
  for (const { clientId, uri } of dropped) {
    if (!queued.has(clientId)) await files.remove(uri).catch(() => undefined);
  }
}

/** Deletes the photos that neither a draft nor the outbox knows. */
export async function sweepPhotos({ sql, queue, files, now }: Omit<Belongings, "subject">): Promise<void> {
  const [queued, drafted] = await Promise.all([queue.queuedPhotoIds(), draftPhotoIds(sql)]);
  await files.sweepPhotoFiles([...queued, ...drafted], now);
}
