import { type Services } from "../services/create";
import { createDispatchContacts } from "./dispatch-contacts";
import { type DriverTracking } from "./fetch-days";
import { createLocator, createPositionReader } from "./locate";
import { createPhotoFiles } from "./photo-files";
import { createSavesInFlight } from "./saves-in-flight";
import { createDriverRuntimes } from "./shared-runtime";
import { createPhotographer } from "./take-photo";

export type Driver = ReturnType<typeof createDriver>;

/** The delivery day over one set of services, with position sharing told of what happens in it. */
export function createDriver(services: Services, tracking: DriverTracking) {
  const { phone, records, secure } = services;
  const photoFiles = createPhotoFiles(phone);
  const readPosition = createPositionReader(phone);
  const runtimes = createDriverRuntimes({
    ...services,
    tracking,
    photoFiles,
    recordTime: async (phoneTime) => {
      await records.getDb();
      return records.recordTime(phoneTime);
    },
  });
  return {
    ...runtimes,
    dispatchContacts: createDispatchContacts({ ...phone, secure, scopedApi: services.scopedApi }),
    photoFiles,
    photographer: createPhotographer(phone, photoFiles),
    savesInFlight: createSavesInFlight(),
    readPosition,
    /** One locator for all screens, so that a fix which one screen has found serves the next one as well. */
    locator: createLocator(readPosition, phone.clock),
  };
}
