import { isDue } from "../../../async/backoff";
import { type Clock } from "../../../async/clock";
import { ignore } from "../../../async/ignore";
import { deadline, DUTY_RESTART_MS, type DutyRecord } from "../../base/duty-record";

type Look = (subject: string) => Promise<unknown>;

export type DutyTimer = ReturnType<typeof createDutyTimer>;

/** Has the open duty checked again when a try is due or its time is over, also when nobody touches the phone. */
export function createDutyTimer(clock: Clock) {
  let cancel = () => {};
  let watchedSubject: string | null = null;
  /** The duty that this process is trying to get tracked again. */
  let triedId: string | null = null;
  let look: Look = async () => {};

  /**
   * When tracking may be tried again. A single failure of an earlier process doesn't count, since its cause may be
   * gone.
   */
  function nextTryAt({ id, retryAt = 0, retryCount = 0 }: DutyRecord): number {
    return id === triedId || retryCount >= 2 ? retryAt : 0;
  }

  const mayTry = (duty: DutyRecord) => isDue(nextTryAt(duty), clock.now(), DUTY_RESTART_MS);

  return {
    /** Has `listener` check the driver's duty each time. */
    onDue: (listener: Look) => void (look = listener),
    /** Sets the next check for when another try is due, at the latest for the duty's deadline. */
    schedule: (duty: DutyRecord): void => {
      cancel();
      watchedSubject = duty.subject;
      const end = deadline(duty);
      const next = mayTry(duty) ? end : Math.min(nextTryAt(duty), end);
      cancel = clock.after(Math.max(0, next - clock.now()), () => {
        look(duty.subject).catch(ignore);
      });
    },
    cancel: (): void => {
      cancel();
      watchedSubject = null;
      triedId = null;
    },
    watchesAnother: (subject: string) => watchedSubject !== null && watchedSubject !== subject,

    /** Whether tracking may be started anew. */
    mayTry,
    noteTry: (duty: DutyRecord): void => {
      triedId = duty.id;
      duty.retryAt = clock.now() + DUTY_RESTART_MS;
      duty.retryCount = Math.min(2, (duty.retryCount ?? 0) + 1);
    },
    /** Forgets that starting was tried; false if there were no tries. */
    forgetTries: (duty: DutyRecord): boolean => {
      const hadTries = Boolean(duty.retryAt) || Boolean(duty.retryCount);
      Object.assign(duty, { retryAt: 0, retryCount: 0 });
      triedId = null;
      return hadTries;
    },
  };
}
