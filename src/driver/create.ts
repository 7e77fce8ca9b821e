import { type Services } from "../services/create";
import { type TrackingOperations } from "../tracking/base/operations";
import { createDriverRuntimes } from "./shared-runtime";

export type Driver = ReturnType<typeof createDriver>;

/** The delivery day over one set of services, with position sharing told of what happens in it. */
export function createDriver(services: Services, tracking: TrackingOperations) {
  const { phone, config, getDb, records, accessToken, secure } = services;
  return createDriverRuntimes({
    phone,
    apiBaseUrl: config.apiBaseUrl,
    getDb,
    recordTime: async (phoneTime) => {
      await records.getDb();
      return records.recordTime(phoneTime);
    },
    accessToken,
    secure,
    tracking: {
      setServerOffset: services.setServerOffset,
      revokeUnavailableServerTrip: tracking.revokeUnavailableServerTrip,
      endDutySession: tracking.endDriverDutySession,
      stopTrip: tracking.stopTripTracking,
      flushNotices: tracking.flushDutyNoticeChoices,
    },
  });
}
