/*
 * Checks that an open duty may be tracked, asks the driver for what is missing, and then
 * reconciles the duty. The prompts run outside `deps.serialize`, because they wait for a person
 * and would hold up every other change of grant or duty. What was checked before them may no
 * longer hold afterwards, so the last step reads the duty again and compares.
 */
import { fallBackTo } from "../../../async/ignore";
import { type PermissionName } from "../../../device/permissions";
import { deadline, readDuty } from "../../base/duty-record";
import { isNoticeRead, readNoticeState } from "../../base/notice-state";
import { type Parts } from "../parts";

const NEEDED: PermissionName[] = ["location", "backgroundLocation", "notifications"];

export type Retry = ReturnType<typeof createRetry>;

/** Tries at once to get an open duty tracked, with the driver's help. */
export function createRetry({ deps, authority, safety, recording, duties }: Parts) {
  async function mayRetry(subject: string, dutyId?: string): Promise<boolean> {
    const db = await deps.getDb();
    const duty = await readDuty(db);
    // Without a `dutyId` any duty of this driver will do; with one, a newer duty doesn't pass.
    if (duty?.subject !== subject || (dutyId !== undefined && duty.id !== dutyId)) return false;
    if (deps.clock.now() >= deadline(duty) || !(await authority.sessionAllowsDuty(subject))) return false;
    return (await authority.isStoredDriver(subject)) && isNoticeRead(await readNoticeState(db, subject));
  }

  /** Leads the driver to a setting that only he can change; true if there is none to change any more. */
  async function clearTheWay(): Promise<boolean> {
    if (!(await deps.location.servicesEnabled())) {
      await recording.phone.enableLocation();
      if (!(await deps.location.servicesEnabled())) return false;
    }
    const permissions = await Promise.all(NEEDED.map((name) => deps.permissions.read(name)));
    // A permission that can still be asked for is no obstacle here. Only one that is denied for
    // good opens the settings, and this attempt ends there.
    if (permissions.every(({ granted, canAskAgain }) => granted || canAskAgain)) return true;
    await deps.settings.openApp();
    return false;
  }

  async function askForPermissions(): Promise<boolean> {
    const needs = { mayPrompt: true, background: true, fine: true };
    if (!(await deps.native.trackingPermissions(needs))) return false;
    // If asking for this one fails, the answer is true, so tracking isn't held back by it.
    return safety.crashNotice.requestPermissions().catch(fallBackTo(true));
  }

  /** `interactive` may lead the driver into the phone's settings. */
  return async (subject: string, interactive = true, dutyId?: string): Promise<void> => {
    const isStopped = authority.dutyStopSignal.watch();
    const db = await deps.getDb();
    const asked = await readDuty(db);
    if (!asked || !(await mayRetry(subject, dutyId))) return;
    recording.watchdog.armSoon(asked);
    if (interactive && !(await clearTheWay())) return;
    const permitted = await askForPermissions();
    await deps.serialize(async () => {
      const duty = await readDuty(db);
      const isSame = duty?.id === asked.id && duty.subject === subject;
      // A duty that was closed, replaced or stopped during the prompts is not touched.
      if (!isSame || isStopped() || !(await authority.isStoredDriver(subject))) return;
      // Runs even when `permitted` is false, so that `duties` learns of the refusal. Only this
      // copy gets `retryAt: 0`; the stored duty isn't written here.
      await duties.reconcile({ ...duty, retryAt: 0 }, subject, permitted);
    });
  };
}
