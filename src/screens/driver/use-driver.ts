import { useEffect, useMemo, useSyncExternalStore } from "react";
import { pendingEvents } from "../../driver/days";
import { type DriverRuntime } from "../../driver/runtime";
import { type DriverOp, type DriverSnapshot } from "../../driver/types";
import { heldStops } from "../../driver/undo";
import { identity } from "../../services/sign-in/identity";
import { useCore } from "../../ui/core";
import { useAuth } from "../../ui/session/auth-context";

/** The runtime of a driver, kept going for as long as the caller is shown; null without a driver. */
export function useDriverRuntime(subject: string | null): DriverRuntime | null {
  const { driver } = useCore();
  const runtime = useMemo(() => (subject === null ? null : driver.driverRuntime(subject)), [driver, subject]);
  useEffect(() => (runtime ? driver.retainDriverRuntime() : undefined), [driver, runtime]);
  return runtime;
}

/** The signed-in driver's runtime and its current state; both null when nobody is signed in. */
export function useDriver():
  { runtime: DriverRuntime; state: DriverSnapshot } | { runtime: null; state: null } {
  const { session } = useAuth();
  const runtime = useDriverRuntime(session && identity(session.accessToken));
  const state = useSyncExternalStore(
    runtime?.subscribe ?? neverChanges,
    runtime?.getSnapshot ?? nothing,
    runtime?.getSnapshot ?? nothing,
  );
  return runtime && state ? { runtime, state } : { runtime: null, state: null };
}

const neverChanges = () => () => {};
const nothing = () => null;
const NONE: readonly DriverOp[] = [];

/** The steps that wait to be sent, and the stops whose closing can still be taken back. */
export function useOutboxView(state: DriverSnapshot | null) {
  const pending = state?.pending ?? NONE;
  const clock = state?.clock ?? 0;
  const events = useMemo(() => pendingEvents(pending), [pending]);
  const held = useMemo(() => heldStops(pending, clock), [pending, clock]);
  return { events, held };
}
