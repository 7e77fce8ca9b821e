import { type TripDetail } from "@tarvo/domain/delivery/trips";
import { type Accessibility } from "../device/accessibility";
import { isOpenTrip } from "./trips";
import { type DriverOp } from "./types";

/** How long a closed stop can be taken back. */
export const UNDO_MS = 5_000;
const SCREEN_READER_UNDO_MS = 20_000;
/** A hold further ahead than this comes from a clock that was set back, and holds nothing. */
const UNDO_MAX_MS = 120_000;
/** With less than this left, taking back is too late. */
export const UNDO_MARGIN_MS = 300;

export function undoHold(
  base: number,
  { recommendedMs, screenReader }: { recommendedMs: number; screenReader: boolean },
): number {
  const recommended = Number.isFinite(recommendedMs) ? recommendedMs : 0;
  const wanted = Math.max(recommended, screenReader ? SCREEN_READER_UNDO_MS : 0);
  return Math.max(base, Math.min(UNDO_MAX_MS, wanted));
}

/** The time that this phone's user needs, by the accessibility settings. */
export async function undoHoldMs(accessibility: Accessibility): Promise<number> {
  try {
    const [recommendedMs, screenReader] = await Promise.all([
      accessibility.recommendedTimeoutMs(UNDO_MS),
      accessibility.isScreenReaderOn(),
    ]);
    return undoHold(UNDO_MS, { recommendedMs, screenReader });
  } catch {
    return UNDO_MS;
  }
}

/** The time until which a step is held; null if that has passed, or is so far ahead that it can't be true. */
export function liveHold(holdUntil: number | null, now: number): number | null {
  return holdUntil !== null && holdUntil > now && holdUntil <= now + UNDO_MAX_MS ? holdUntil : null;
}

export function undoable({ holdUntil }: Pick<DriverOp, "holdUntil">, now: number): boolean {
  return liveHold(holdUntil, now) !== null;
}

/** A stop whose closing can still be taken back, with everything that goes with it. */
export interface HeldStop {
  stopId: string;
  tripId: string;
  /** Ids of the outbox rows: the stop's events, then its photos. */
  opIds: string[];
  until: number;
  kind: "deliver" | "fail";
}

export function heldStops(ops: readonly DriverOp[], now: number): HeldStop[] {
  const held = ops.filter((op) => undoable(op, now));
  const groups = new Map<string, HeldStop>();
  const closing = new Set<string>();
  for (const op of held) {
    if (op.kind !== "event" || !("stopId" in op.event)) continue;
    const { type, stopId, tripId } = op.event;
    const group = groups.get(stopId) ?? { stopId, tripId, opIds: [], until: 0, kind: "deliver" };
    groups.set(stopId, group);
    group.opIds.push(op.id);
    group.until = Math.max(group.until, op.holdUntil ?? 0);
    if (type === "stop.failed") group.kind = "fail";
    if (type === "stop.failed" || type === "stop.delivered") closing.add(stopId);
  }
  for (const op of held) {
    const group = op.kind === "photo" && groups.get(op.photo.stopId);
    // What was saved together is held to the same moment; other photos are of an earlier closing.
    if (group && group.until === op.holdUntil) group.opIds.push(op.id);
  }
  return [...groups.values()].filter(({ stopId }) => closing.has(stopId));
}

/** A trip can be finished once none of its stops can be taken back any more. */
export function canFinish(trip: TripDetail, held: readonly HeldStop[]): boolean {
  return isOpenTrip(trip) && held.every(({ tripId }) => tripId !== trip.id);
}
