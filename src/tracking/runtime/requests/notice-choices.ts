/*
 * Stores an answer first and sends it separately, so it counts as recorded once it is on the
 * phone, whatever the network does. `record` checks the session before and again inside the
 * serialized step, since a sign-out may come in between. It then starts `send` without waiting for
 * it, and `judgeFailure` turns what the server says into a verdict for each stored answer.
 */
import { DRIVER_NOTICE_VERSION, type DriverNoticeChoice } from "@tarvo/domain/delivery/driver-notice";
import { ignore } from "../../../async/ignore";
import { createSingleFlight } from "../../../async/single-flight";
import { type Statements } from "../../../device/database";
import { type AppLocale } from "../../../i18n/locales";
import { NoticeAckMismatch } from "../../../services/platform/driver-api";
import { DriverApiError } from "../../../services/platform/outcomes";
import { readCohort } from "../../base/cohort";
import { deadline, readDuty } from "../../base/duty-record";
import {
  type NoticeVerdict,
  pruneNoticeStaging,
  saveNoticeChoice,
  sendNoticeChoices,
} from "../../base/notice-store";
import { type Parts } from "../parts";
import { type Retry } from "./retry";

/** Keeps and sends what the driver answers to the tracking notice. */
export function createNoticeChoices({ deps, authority, upload, duties, trips }: Parts, retry: Retry) {
  const { clock } = deps;

  async function record(
    subject: string,
    locale: AppLocale,
    choice: DriverNoticeChoice["choice"],
  ): Promise<void> {
    if (!(await authority.isStoredDriver(subject))) throw new Error("Driver session unavailable");
    // Watched from here on, so a stop noted while this call waits for its turn makes the step
    // below throw.
    const isStopped = authority.dutyStopSignal.watch();
    const db = await deps.getDb();
    if (!(await readCohort(db, subject)) && !(await trips.cohort.isPilot(subject))) {
      throw new Error("Driver notice unavailable");
    }

    const openDuty = await deps.serialize(async () => {
      const isSameSession = !isStopped() && (await authority.isStoredDriver(subject));
      if (!isSameSession || !(await authority.sessionAllowsDuty(subject)))
        throw new Error("Driver session changed");
      const now = clock.now();
      const save = async (tx: Statements) => {
        // Read again within the transaction, so an answer isn't saved for a driver who has left
        // the cohort since the check above.
        if (!(await readCohort(tx, subject))) throw new Error("Driver pilot changed");
        const record: DriverNoticeChoice = {
          clientId: deps.random.uuid(),
          noticeVersion: DRIVER_NOTICE_VERSION,
          occurredAt: new Date(now).toISOString(),
          locale,
          choice,
        };
        await saveNoticeChoice(tx, subject, record);
      };
      const duty = await readDuty(db);
      const isOpen = duty?.subject === subject && now < deadline(duty);
      // Putting the notice off ends an open duty, and `save` is handed along to `duties.close`.
      // Without an open duty the answer is just saved.
      if (isOpen && choice === "not_now") await duties.close(duty, "notice_deferred", now, save);
      else await db.exclusive(save);
      return isOpen ? duty.id : null;
    });

    if (openDuty !== null) {
      // The id ties the retry to the duty seen in the step, so one opened since is left alone. A
      // failed retry doesn't undo the stored answer.
      if (choice === "not_now") upload.duty.sendEnd(subject).catch(ignore);
      else await retry(subject, false, openDuty).catch(ignore);
    }
    send(subject).catch(ignore);
  }

  const send = createSingleFlight(async (subject: string): Promise<void> => {
    if (!(await authority.isStoredDriver(subject))) return;
    const api = deps.scopedApi(subject);
    const post = (choice: DriverNoticeChoice) =>
      api.postNoticeChoice(choice).then((): NoticeVerdict => "accepted", judgeFailure);
    const db = await deps.getDb();
    const old = deps.ageTime();
    // Nothing is pruned while `ageTime` gives null.
    if (old !== null) await pruneNoticeStaging(db, old);
    await sendNoticeChoices(db, subject, post, clock.now());
  });

  return { record, send };
}

/** An answer that the server won't take now may be taken later. Any other failure ends the sending. */
function judgeFailure(error: unknown): NoticeVerdict {
  if (error instanceof NoticeAckMismatch) return "turned_away";
  if (!(error instanceof DriverApiError) || ![400, 409, 422].includes(error.status ?? 0)) throw error;
  // A 400 with this code is refused, while a 409 with the same code is only turned away. A 500, or
  // an error without a status, which counts as 0, was thrown on above.
  return error.status !== 409 && error.code === "invalid_notice_receipt" ? "refused" : "turned_away";
}
