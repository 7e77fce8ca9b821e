import { TripEventResultSchema, TripEventSchema } from "@tarvo/domain/delivery/events";
import {
  type TripPosition,
  TripPositionAcceptanceSchema,
  TripPositionBatchSchema,
} from "@tarvo/domain/delivery/trip-positions";
import { CLOCK_SKEW_MS, TRIP_TRACKING_MAX_MS } from "@tarvo/domain/delivery/vocabulary";
import { Hono } from "hono";
import { employeeOf, type Signed } from "../access";
import { answer, readBody } from "../answer";
import { type Platform } from "../platform-data";
import { type LiveTrip } from "../trip-record";
import { takeEvent } from "../trip-rules";

/** What a driver does on a trip, and where the truck is. */
export function tripStepsApi({ data, now }: Platform) {
  return new Hono<Signed>()
    .post("/v1/me/trip-events", async (context) => {
      const event = await readBody(context, TripEventSchema);
      return answer(TripEventResultSchema, takeEvent(data, employeeOf(context), event, now()));
    })
    .post("/v1/me/trip-positions", async (context) => {
      const { tripId, positions } = await readBody(context, TripPositionBatchSchema);
      const driver = employeeOf(context);
      const trip = data.tripOf(driver, tripId);
      // Takes no positions of a planned trip, since its departure is still on its way. The phone keeps them until then.
      if (trip.status === "planned")
        return answer(TripPositionAcceptanceSchema, { accepted: [], discarded: [] });

      const accepted = new Set<string>();
      const discarded = new Set<string>();
      for (const position of positions) {
        const { clientId } = position;
        accepted.add(clientId);
        if (data.tripPositions.has(clientId)) continue;
        if (isOnTrip(position, trip, now()))
          data.tripPositions.set(clientId, { ...position, driver, tripId });
        else discarded.add(clientId);
      }
      for (const clientId of discarded) data.discardedPositions.add(clientId);
      return answer(TripPositionAcceptanceSchema, { accepted: [...accepted], discarded: [...discarded] });
    });
}

function isOnTrip({ recordedAt }: TripPosition, { startedAt, completedAt }: LiveTrip, now: number): boolean {
  const time = Date.parse(recordedAt);
  const start = Date.parse(startedAt ?? "");
  const end = completedAt === null ? now + CLOCK_SKEW_MS : Date.parse(completedAt);
  return start <= time && time <= Math.min(end, start + TRIP_TRACKING_MAX_MS);
}
