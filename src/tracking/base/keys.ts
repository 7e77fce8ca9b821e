import { DRIVER_NOTICE_VERSION } from "@tarvo/domain/delivery/driver-notice";

/** The task under which the phone delivers positions in the background. */
export const LOCATION_TASK = "tarvo-driver-trip-location";

/** The entry of the secure store that must name the grant's consent, or the grant doesn't record. */
export const CONSENT_MARKER_KEY = "tarvo.driver.tripLocationConsent";

/**
 * The phone records for one driver at a time, so these two entries name the driver in their value, not in their key.
 */
export const GRANT_KEY = "driver:trip-location-consent";
export const DUTY_KEY = "driver:current-duty:v1";

/** The beginnings of the keys of a driver's entries. The driver's subject follows, in SQL as `prefix || subject`. */
export const PREFIX = {
  cohortEntry: "driver:duty-pilot:",
  startsBlockedThrough: "driver:duty-auto-start-after:",
  sessionEnded: "driver:duty-session-ended:",
  lastDutyTrip: "driver:duty-last-trip:",
  dutyTrace: "driver:duty-trace:v1:",
  dutyUploadAfter: "driver:duty-upload-after:",
  dutyNotice: "driver:duty-policy-v4:",
  pilotNotice: "driver:duty-policy-v3:",
  previousNotice: "driver:duty-policy-v2:",
  earlierNotice: "driver:duty-policy-v1:",
  noticeChoice: `driver:notice:${DRIVER_NOTICE_VERSION}:`,
} as const;

/** SQL for such an entry's value; `subject` is an expression. */
export const driverEntry = (prefix: string, subject: string) =>
  `(SELECT value FROM kv WHERE key = '${prefix}' || ${subject})`;

const withPrefix = (prefix: string) => (subject: string) => prefix + subject;

export const cohortEntryKey = withPrefix(PREFIX.cohortEntry);
export const startsBlockedThroughKey = withPrefix(PREFIX.startsBlockedThrough);
export const sessionEndedKey = withPrefix(PREFIX.sessionEnded);
export const lastDutyTripKey = withPrefix(PREFIX.lastDutyTrip);
export const dutyTraceKey = withPrefix(PREFIX.dutyTrace);
export const dutyUploadAfterKey = withPrefix(PREFIX.dutyUploadAfter);

/**
 * The driver's flag for the current tracking notice, "1" when it was read and "0" when it was put off. The next three
 * keys have the flags of earlier notices.
 */
export const dutyNoticeKey = withPrefix(PREFIX.dutyNotice);
export const pilotNoticeKey = withPrefix(PREFIX.pilotNotice);
export const previousNoticeKey = withPrefix(PREFIX.previousNotice);
export const earlierNoticeKey = withPrefix(PREFIX.earlierNotice);

export function choiceKey(subject: string, version: string = DRIVER_NOTICE_VERSION): string {
  return `driver:notice:${version}:${subject}`;
}

/** The beginning of keys that name a consent or a duty whose watchdog is still to be cleaned up. */
export const ENDED_WATCHDOG_PREFIX = "driver:ended-watchdog:";
