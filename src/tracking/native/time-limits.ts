import { fallBackTo } from "../../async/ignore";
import { withTimeLimit } from "../../async/time-limit";
import { preferredLocale } from "../../i18n/locales";
import { type Services } from "../../services/create";

/** How long a call may take, since a slow phone needs that long to start or stop its location service. */
const LONGEST_MS = 12_000;
/**
 * The consent marker gets less time, since each position reads it, and a stop deletes it before it reaches the location
 * service.
 */
const MARKER_MS = 3_000;

/**
 * The same services, but a call into the phone that gets no answer fails after a while. Changes to position sharing are
 * made one after another, so one such call would hold up every later stop and the sign-out. Calls that ask the driver
 * something have no limit, since he may take his time.
 */
export function withTimeLimits(services: Services): Services {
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
