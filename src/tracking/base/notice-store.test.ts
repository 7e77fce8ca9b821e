/*
 * Runs the queue of notice answers against a real database: storing, sending, waiting, dropping
 * and the full queue. Each test builds its own field, whose helpers store an answer, send with a
 * fixed verdict and count what still waits. Time moves only through the `at` or `now` that is
 * passed in, so the limits are tested to the millisecond.
 */
import { DRIVER_NOTICE_VERSION, type DriverNoticeChoice } from "@tarvo/domain/delivery/driver-notice";
import { choiceKey, dutyNoticeKey, pilotNoticeKey } from "./keys";
import { readNoticeState } from "./notice-state";
import {
  noticeStagingLimit,
  NoticeStagingFull,
  noticeStagingMs,
  type NoticeVerdict,
  prepareDutyNotice,
  pruneNoticeStaging,
  saveNoticeChoice,
  sendNoticeChoices,
} from "./notice-store";
import { openTrackingDatabase } from "./testing/database";

const HOUR = 3_600_000;

async function createField() {
  const { random, db, kv } = await openTrackingDatabase();
  // The real time, since the database dates queued answers with it.
  const now = (await db.first<{ now: number }>("SELECT strftime('%s', 'now') * 1000 AS now"))!.now;
  const answer = async (choice: DriverNoticeChoice["choice"] = "read") => {
    const clientId = random.uuid();
    // `now` is in whole seconds, so SQL reads this text back as exactly the same number; the
    // ninety-day limits below rely on that.
    const occurredAt = new Date(now).toISOString();
    const noticeVersion = DRIVER_NOTICE_VERSION;
    await saveNoticeChoice(db, "driver", { clientId, noticeVersion, locale: "ur", choice, occurredAt });
    return clientId;
  };
  const send = async (verdict: NoticeVerdict | Error, at: number) => {
    const posted: string[] = [];
    const post = async ({ clientId }: DriverNoticeChoice) => {
      // Noted before the verdict, so an attempt that throws is listed too.
      posted.push(clientId);
      if (verdict instanceof Error) throw verdict;
      return verdict;
    };
    // An error from `post` must come out unchanged; a different one fails the test here.
    await sendNoticeChoices(db, "driver", post, at).catch((error: unknown) => expect(error).toBe(verdict));
    return posted;
  };
  const waiting = async () => (await db.all("SELECT client FROM driver_notice_choices")).length;
  return { db, kv, now, answer, send, waiting };
}

test("the newest answer counts at once and replaces those to earlier notices", async () => {
  const { db, kv, answer } = await createField();
  await kv.set(pilotNoticeKey("driver"), "1");
  await kv.set(dutyNoticeKey("driver"), "1");
  // A flag of "1" without a stored choice doesn't count as read, and the call deletes it. The
  // earlier notice's flag stays until an answer is saved.
  expect(await prepareDutyNotice(db, "driver")).toBe(false);
  expect(await kv.get(dutyNoticeKey("driver"))).toBeNull();
  expect(await readNoticeState(db, "driver")).toMatchObject({ superseded: "1" });

  await answer("not_now");
  expect(await prepareDutyNotice(db, "driver")).toBe(false);
  expect(await kv.get(dutyNoticeKey("driver"))).toBe("0");
  await answer("read");
  expect(await prepareDutyNotice(db, "driver")).toBe(true);
  expect(await kv.get(choiceKey("driver"))).toBe("read");
  expect(await readNoticeState(db, "driver")).toMatchObject({ superseded: null });
});

test("answers go out in turn, and one that fails without an answer ends the sending", async () => {
  const { now, answer, send, waiting } = await createField();
  const ids: string[] = [];
  for (let count = 0; count < 20; count += 1) ids.push(await answer());
  // The error comes before any retry time is written, so all 20 answers are still due at the same
  // `now`. The next call takes 16 of them, oldest first, and leaves 4.
  expect(await send(new Error("offline"), now)).toEqual(ids.slice(0, 1));
  expect(await send("accepted", now)).toEqual(ids.slice(0, 16));
  expect(await waiting()).toBe(4);
});

test("an answer that was turned away waits an hour, also after the clock was set back", async () => {
  const { db, now, answer, send, waiting } = await createField();
  const id = await answer();
  // This payload can't be parsed, so it is never posted but is put off like an answer that was
  // turned away. It is the one still waiting at the end.
  await db.run("INSERT INTO driver_notice_choices VALUES ('driver', 'broken', '{')");
  expect(await send("turned_away", now)).toEqual([id]);
  expect(await send("turned_away", now + HOUR - 1)).toEqual([]);
  // The retry time is `now + HOUR`, which is 1 ms more than an hour ahead of `now - 1`. No wait is
  // that long, so the answer is due at once.
  expect(await send("turned_away", now - 1)).toEqual([id]);
  expect(await send("accepted", now + HOUR)).toEqual([id]);
  expect(await waiting()).toBe(1);
});

test("an answer leaves after three refusals or ninety days", async () => {
  const { db, now, answer, send, waiting } = await createField();
  await answer();
  // The attempts lie exactly one hour apart because an answer is due again in the very millisecond
  // of its retry time.
  for (const hours of [0, 1, 2]) {
    expect(await waiting()).toBe(1);
    await send("refused", now + hours * HOUR);
  }
  expect(await waiting()).toBe(0);
  // The third refusal deletes the answer before the retry time is written, and that insert selects
  // from the queue, so no entry is left behind.
  expect(await db.all("SELECT client FROM driver_notice_retry")).toEqual([]);

  await answer();
  // Answers from a release that didn't date them count from the time that they name.
  await db.run("DELETE FROM driver_notice_staging");
  // No time can be read from this payload, so the first pruning dates it `now + HOUR`, and it
  // leaves an hour after the other answer.
  await db.run("INSERT INTO driver_notice_choices VALUES ('driver', 'broken', '[')");
  // The insert above made the trigger date the row, so the staging table is emptied again.
  await db.run("DELETE FROM driver_notice_staging");
  await pruneNoticeStaging(db, now + HOUR);
  await pruneNoticeStaging(db, now + noticeStagingMs - 1);
  expect(await waiting()).toBe(2);
  await pruneNoticeStaging(db, now + noticeStagingMs);
  expect(await waiting()).toBe(1);
  await pruneNoticeStaging(db, now + noticeStagingMs + HOUR);
  expect(await waiting()).toBe(0);
});

test("a full queue refuses an answer and keeps the one before", async () => {
  const { kv, answer } = await createField();
  for (let count = 0; count < noticeStagingLimit; count += 1) await answer();
  // The count is checked before anything is written, so answer 257 changes neither the queue nor
  // the stored choice.
  await expect(answer("not_now")).rejects.toThrow(NoticeStagingFull);
  expect(await kv.get(choiceKey("driver"))).toBe("read");
});
