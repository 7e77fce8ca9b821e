/*
 * A table row ties a driver's duty to a hash, and the phone is asked for the trace by that hash.
 * Preparing writes the row and returns the options with which location updates are to start.
 * Reading and forgetting look the hash up again, so once the row is gone neither can reach the
 * trace.
 */
import { type Clock } from "../../async/clock";
import { fallBackTo } from "../../async/ignore";
import { type LocationPort } from "../../device/location";
import { type Random } from "../../device/random";
import { readDuty } from "../base/duty-record";
import { GpsTraceSchema } from "../base/location-extensions";
import { type TrackingNative } from "../base/native-contract";

interface Scope {
  duty: string;
  scope: string;
  expires: number;
}

/**
 * Reads and deletes the trace that the location service keeps of a duty, under a scope that names neither the driver
 * nor the duty.
 */
export function createGpsTraces({
  clock,
  random,
  location,
}: {
  clock: Clock;
  random: Pick<Random, "sha256">;
  location: LocationPort;
}): Pick<TrackingNative, "prepareGpsTrace" | "readGpsTrace" | "forgetGpsTrace"> {
  return {
    prepareGpsTrace: async (db, subject, dutyId, expiresAt) => {
      // Hashing a JSON array keeps the two values apart: "a" with "bc" and "ab" with "c" give
      // different scopes, though both join to "abc".
      const scope = await random.sha256(JSON.stringify([subject, dutyId]));
      if (!/^[0-9a-f]{64}$/.test(scope)) throw new Error("Invalid GPS scope");
      await db.run("INSERT OR REPLACE INTO driver_gps_scope(subject,duty,scope,expires) VALUES(?,?,?,?)", [
        subject,
        dutyId,
        scope,
        expiresAt,
      ]);
      return { tarvoDutyTraceScope: scope, tarvoDutyTraceExpiresAt: expiresAt };
    },
    readGpsTrace: async (db, subject, now = clock.now()) => {
      const row = await db.first<Scope>(
        "SELECT duty, scope, expires FROM driver_gps_scope WHERE subject = ?",
        [subject],
      );
      if (!row || row.expires <= now) return null;
      const duty = await readDuty(db);
      // With no duty stored the trace stays readable until it expires; another duty or another
      // driver's duty hides it.
      if (duty && (duty.id !== row.duty || duty.subject !== subject)) return null;
      const trace = await location.getTarvoDutyTraceAsync?.(row.scope).catch(fallBackTo(null));
      return GpsTraceSchema.safeParse(trace).data ?? null;
    },
    forgetGpsTrace: async (db, subject) => {
      // Read before the row is deleted, because the phone can't be told what to clear without the
      // scope.
      const row = await db.first<Scope>("SELECT scope FROM driver_gps_scope WHERE subject = ?", [subject]);
      await db.run("DELETE FROM driver_gps_scope WHERE subject = ?", [subject]);
      if (row) await location.clearTarvoDutyTraceAsync?.(row.scope);
    },
  };
}
