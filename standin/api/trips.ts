import {
  DISPATCH_CLOSE_HOUR_RIYADH,
  DISPATCH_CONTACT_TTL_MS,
  type DispatchContact,
  DispatchContactSchema,
} from "@tarvo/domain/delivery/desk";
import {
  DriverAvailabilitySchema,
  DriverTripsQuerySchema,
  DriverTripsSchema,
} from "@tarvo/domain/delivery/trips";
import { riyadhDateOf, riyadhMidnight } from "@tarvo/domain/foundation/riyadh-time";
import { Hono } from "hono";
import { employeeOf, type Signed } from "../access";
import { answer, check, readBody } from "../answer";
import { namedId } from "../named-id";
import { people } from "../people";
import { type PlatformData, type Platform } from "../platform-data";

const DISPATCH_PHONE = "+966520000100";
const DISPATCH_OPEN_HOUR_RIYADH = 5;
const HOUR_MS = 3_600_000;

/** A driver's days: the trips, whom to call about them, and whether the driver can take more. */
export function tripsApi({ data, now }: Platform) {
  return new Hono<Signed>()
    .get("/v1/me/trips", (context) => {
      const driver = employeeOf(context);
      const asked = check(DriverTripsQuerySchema, context.req.query());
      const date = asked.date ?? riyadhDateOf(new Date(now()));
      return answer(DriverTripsSchema, {
        date,
        trips: data.tripsOn(driver, date),
        availableForDispatch: data.availability.get(`${driver} ${date}`) ?? null,
        dutyEnded: dutyEnded(data, driver, date),
        dispatchDutyRequired: context.get("caller").person.dutyTracking,
        dispatchPhone: DISPATCH_PHONE,
      });
    })
    .post("/v1/me/trips/availability", async (context) => {
      const declared = await readBody(context, DriverAvailabilitySchema);
      data.availability.set(`${employeeOf(context)} ${declared.date}`, declared.available);
      return answer(DriverAvailabilitySchema, declared);
    })
    .get("/v1/me/trips/:tripId/dispatch-contact", (context) => {
      data.tripOf(employeeOf(context), context.req.param("tripId"));
      return answer(DispatchContactSchema, dispatcherAt(now()));
    });
}

/** Whether the driver's duties of a date are all over. */
function dutyEnded(data: PlatformData, driver: string, date: string): boolean {
  const ofDate = [...data.duties.values()].filter(
    (duty) => duty.driver === driver && riyadhDateOf(new Date(duty.startedAt)) === date,
  );
  const hasEnded = ofDate.map(({ transitions }) => transitions.some(({ kind }) => kind === "end"));
  return hasEnded.length > 0 && hasEnded.every(Boolean);
}

function dispatcherAt(now: number): DispatchContact {
  const date = riyadhDateOf(new Date(now));
  const midnight = riyadhMidnight(date).getTime();
  const closesAt = midnight + DISPATCH_CLOSE_HOUR_RIYADH * HOUR_MS;
  const dispatcher = people.find(({ role }) => role === "dispatcher");
  if (!dispatcher || now >= closesAt || now < midnight + DISPATCH_OPEN_HOUR_RIYADH * HOUR_MS) {
    return { dutyId: null, name: null, phone: null, validUntil: null, validForMs: 0 };
  }
  const validForMs = Math.min(DISPATCH_CONTACT_TTL_MS, closesAt - now);
  return {
    dutyId: namedId("desk", date),
    name: dispatcher.nameAr,
    nameEn: dispatcher.nameEn,
    phone: DISPATCH_PHONE,
    validUntil: new Date(now + validForMs).toISOString(),
    validForMs,
  };
}
