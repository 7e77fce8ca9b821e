import { ignore } from "../async/ignore";
import { DAMAGE_KEY } from "../services/sql/damaged-file";
import { createSqliteKv } from "../services/sql/key-value";
import { type OutboxStore } from "../services/sql/outbox";
import { pendingEvents, viewTrips } from "./days";
import { draftPhotoIds, type DraftScope, draftScopeOf, draftTimes, pruneDrafts } from "./drafts";
import { type PhotoFiles } from "./photo-files";
import { type DriverStorage, queuedPhotoIds } from "./queue";
import { type DriverSnapshot } from "./types";

interface Belongings {
  storage: Pick<DriverStorage, "sql"> & { store: Pick<OutboxStore, "listKept"> };
  files: Pick<PhotoFiles, "remove" | "sweepPhotoFiles">;
  /** Files are dated by this time. */
  phoneNow: number;
}

interface WithServerTime extends Belongings {
  serverNow: number;
}

/** Deletes the drafts of stops that are closed, and their photos unless those are on their way. */
export async function tidyDrafts(
  { days, pending }: Pick<DriverSnapshot, "days" | "pending">,
  subject: string,
  belongings: WithServerTime,
): Promise<void> {
  const steps = pendingEvents(pending);
  const loaded = Object.values(days).filter(({ fresh }) => fresh);
  const trips = loaded.flatMap((day) => viewTrips(day, steps) ?? []);
  await dropDrafts(subject, draftScopeOf(trips), belongings);
}

/** Deletes the forms that were left open too long, whoever is signed in, and photos that nobody needs. */
export async function forgetOldForms(belongings: WithServerTime): Promise<void> {
  await dropDrafts("", draftScopeOf([]), belongings);
  await sweepPhotos(belongings);
}

async function dropDrafts(subject: string, scope: DraftScope, belongings: WithServerTime) {
  const { storage, files, phoneNow, serverNow } = belongings;
  const dropped = await pruneDrafts(storage.sql, subject, scope, draftTimes(phoneNow, serverNow));
  if (dropped.length === 0) return;
  const needed = await neededPhotoIds(storage);
  for (const { clientId, uri } of dropped) {
    if (needed && !needed.has(clientId)) await files.remove(uri).catch(ignore);
  }
}

/** Deletes the photos that neither a draft nor the outbox knows. */
export async function sweepPhotos({ storage, files, phoneNow }: Belongings): Promise<void> {
  const needed = await neededPhotoIds(storage);
  if (needed) await files.sweepPhotoFiles(needed, phoneNow);
}

/**
 * The ids of all photos that are still needed; null after damage to the database, since the steps that it has lost had
 * photos, too. Both lists are read at once, since saving a form or taking that back moves its photos from one list to
 * the other.
 */
async function neededPhotoIds({ sql, store }: Belongings["storage"]): Promise<Set<string> | null> {
  if ((await createSqliteKv(sql).get(DAMAGE_KEY)) !== null) return null;
  const [queued, drafted] = await Promise.all([queuedPhotoIds(store), draftPhotoIds(sql)]);
  return new Set([...queued, ...drafted]);
}
