/*
 * Builds a grant that lasts until the duty's deadline. Between trips the duty's own id stands in
 * as the trip's, and the safety version is left out. Each call draws a new consent id, which tells
 * this grant from earlier ones.
 */
import { translate } from "../../../i18n/translate";
import { type SharedDeps } from "../../base/contracts";
import { deadline, type DutyRecord } from "../../base/duty-record";

/** Lets the phone record for the duty as it is: on its trip, or between two. */
export async function newDutyGrant({ clock, random, locale: readLocale }: SharedDeps, duty: DutyRecord) {
  const now = clock.now();
  const locale = await readLocale();
  return {
    subject: duty.subject,
    tripId: duty.trip ?? duty.id,
    tripDate: new Date(now).toISOString().slice(0, 10),
    optedInAt: now,
    expiresAt: deadline(duty),
    last: null,
    dutyId: duty.id,
    consentId: random.uuid(),
    ...(duty.trip !== null && { safetyVersion: 1 as const }),
    serviceNotice: {
      notificationTitle: translate(locale, "driver.duty.notificationTitle"),
      notificationBody: translate(locale, "driver.duty.notificationBody"),
    },
  };
}
