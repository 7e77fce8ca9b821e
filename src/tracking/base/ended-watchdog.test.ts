import { createEndedWatchdogs, type EndedWatchdog } from "./ended-watchdog";
import { ENDED_WATCHDOG_PREFIX } from "./keys";
import { openTrackingDatabase } from "./testing/database";

async function createField(answer: (ended: EndedWatchdog) => Promise<boolean>) {
  const { clock, db, kv } = await openTrackingDatabase();
  const cleaned: (string | null)[] = [];
  const { rememberEndedWatchdog, retryWatchdogCleanup } = createEndedWatchdogs({
    clock,
    cleanUp: (ended) => {
      cleaned.push(ended.consentId ?? ended.dutyId);
      return answer(ended);
    },
  });
  const remember = (consentId: string | null, dutyId: string | null = null) =>
    rememberEndedWatchdog(db, { subject: "driver", consentId, dutyId });
  const left = async () =>
    (await db.all<{ key: string }>("SELECT key FROM kv")).map(({ key }) =>
      key.slice(ENDED_WATCHDOG_PREFIX.length),
    );
  return {
    clock,
    db,
    kv,
    cleaned,
    remember,
    retry: (forced?: boolean) => retryWatchdogCleanup(db, forced),
    left,
  };
}

test("ended watchdogs are cleaned up one by one, oldest first", async () => {
  const { cleaned, remember, retry, left } = await createField(async () => true);
  await remember("first");
  await remember(null, "duty");
  await remember(null);
  await remember("first");
  await retry();
  expect(await left()).toEqual(["duty"]);
  await retry();
  await retry();
  expect(cleaned).toEqual(["first", "duty"]);
});

test("a clean-up that fails is tried again a minute later, or when forced, for fourteen hours", async () => {
  const { clock, kv, cleaned, remember, retry, left } = await createField(async () => false);
  await kv.set(`${ENDED_WATCHDOG_PREFIX}broken`, "{");
  await remember("grant");
  await retry();
  await retry();
  expect(cleaned).toEqual(["grant"]);
  await retry(true);
  await clock.advance(60_000);
  await retry();
  expect(cleaned).toHaveLength(3);
  await clock.advance(14 * 3_600_000);
  await retry();
  expect(cleaned).toHaveLength(3);
  expect(await left()).toEqual([]);
});

test("a grant remembered anew during its clean-up stays", async () => {
  const field = await createField(async () => {
    await field.clock.advance(1);
    await field.remember("grant");
    return true;
  });
  await field.remember("grant");
  await field.retry();
  expect(await field.left()).toEqual(["grant"]);
});
