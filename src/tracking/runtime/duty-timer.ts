import { isDue } from "../../async/backoff";
import { deadline, DUTY_RESTART_MS, type DutyRecord } from "../base/duty-record";
import { type LaterOps, type Runtime } from "./runtime";

export interface DutyTimerOps {
  /** Has the duty looked at again when its next try is due, at the latest at its deadline. */
  scheduleDuty(duty: DutyRecord): void;
  cancelDutyTimer(): void;
  /** When tracking may be started anew; 0 when nothing has to wait. */
  dutyRetryAt(duty: DutyRecord): number;
}

type Needs = Pick<LaterOps, "reconcileTrackingState">;

/** Has the open duty looked at again, also when nobody touches the phone. */
export function dutyTimerOps({ deps, state }: Runtime, ops: Needs): DutyTimerOps {
  const { clock } = deps;
  let cancel = () => {};

  /** Another process may have failed to start tracking for reasons of its own: one failure of it doesn't count. */
  function dutyRetryAt({ id, retryAt = 0, retryCount = 0 }: DutyRecord): number {
    return id === state.retryingDutyId || retryCount >= 2 ? retryAt : 0;
  }

  return {
    dutyRetryAt,
    scheduleDuty: (duty) => {
      cancel();
      state.dutyTimerSubject = duty.subject;
      const now = clock.now();
      const retryAt = dutyRetryAt(duty);
      const end = deadline(duty);
      const next = isDue(retryAt, now, DUTY_RESTART_MS) ? end : Math.min(retryAt, end);
      cancel = clock.after(Math.max(0, next - now), () => {
        ops.reconcileTrackingState(duty.subject).catch(() => undefined);
      });
    },
    cancelDutyTimer: () => {
      cancel();
      state.dutyTimerSubject = null;
    },
  };
}
