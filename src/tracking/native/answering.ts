import { fallBackTo } from "../../async/ignore";
import { withTimeLimit } from "../../async/time-limit";
import { preferredLocale } from "../../i18n/locales";
import { type Services } from "../../services/create";

/** A slow phone may take as long to start or stop its location service. */
const LONGEST_MS = 12_000;
/** Before a stop reaches that service it deletes the consent marker, and each position asks for it. */
const MARKER_MS = 3_000;

/**
 * The services as position sharing asks them: a call into the phone that gets no answer fails after a while. All
 * changes wait their turn, and one such call would hold up every later stop and the sign-out. Only what the driver is
 * asked may take as long as he does.
 */
export function answering(services: Services): Services {
  const { phone, storedDriver, locale } = services;
  const { clock, location, permissions, random, secureStore } = phone;
  const limit =
    <Parameters extends unknown[], Result>(
      call: (...parameters: Parameters) => Promise<Result>,
      ms = LONGEST_MS,
    ) =>
    (...parameters: Parameters) =>
      withTimeLimit(clock, ms, () => call(...parameters));

  const { getTarvoDutyRequestStateAsync: readRequest, clearTarvoDutyTraceAsync: clearTrace } = location;
  return {
    ...services,
    storedDriver: () => limit(storedDriver)().catch(fallBackTo(null)),
    locale: () => limit(locale)().catch(fallBackTo(preferredLocale(null))),
    phone: {
      ...phone,
      location: {
        ...location,
        servicesEnabled: limit(location.servicesEnabled),
        isUpdating: limit(location.isUpdating),
        startUpdates: limit(location.startUpdates),
        stopUpdates: limit(location.stopUpdates),
        ...(readRequest && { getTarvoDutyRequestStateAsync: limit(readRequest) }),
        ...(clearTrace && { clearTarvoDutyTraceAsync: limit(clearTrace) }),
      },
      permissions: { ...permissions, read: limit(permissions.read) },
      random: { ...random, sha256: limit(random.sha256) },
      secureStore: {
        ...secureStore,
        get: limit(secureStore.get, MARKER_MS),
        set: limit(secureStore.set),
        delete: limit(secureStore.delete, MARKER_MS),
      },
    },
  };
}
