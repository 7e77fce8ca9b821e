import {
  SAFETY_TRIP_UNKNOWN,
  SafetyAckSchema,
  SafetyBatchSchema,
  SafetyResponseSchema,
} from "@tarvo/domain/delivery/safety";
import { Hono } from "hono";
import { employeeOf, type Signed } from "../access";
import { answer, readBody, Refusal } from "../answer";
import { type Platform } from "../platform-data";

/** Harsh driving, distances and crashes. A resend brings the phone's latest word, so it replaces the first. */
export function drivingSafetyApi({ data }: Platform) {
  /** The trip may have gone to another driver since, but whoever has had an accident on it still needs help. */
  const checkTrip = (tripId: string) => {
    if (!data.trips.some(({ id }) => id === tripId))
      throw new Refusal(404, SAFETY_TRIP_UNKNOWN, "No such trip");
  };

  return new Hono<Signed>()
    .post("/v1/me/driving-safety", async (context) => {
      const { tripId, events, crashes, distances } = await readBody(context, SafetyBatchSchema);
      const driver = employeeOf(context);
      checkTrip(tripId);
      const from = { driver, tripId };
      for (const event of events) data.drivingEvents.set(event.clientId, { ...event, ...from });
      for (const distance of distances) data.distances.set(distance.clientId, { ...distance, ...from });
      for (const crash of crashes) {
        const responses = data.crashes.get(crash.clientId)?.responses ?? [];
        data.crashes.set(crash.clientId, { ...crash, ...from, responses });
      }
      const accepted = [...events, ...crashes, ...distances].map(({ clientId }) => clientId);
      return answer(SafetyAckSchema, { accepted });
    })
    .post("/v1/me/driving-safety/response", async (context) => {
      const response = await readBody(context, SafetyResponseSchema);
      const { clientId, tripId, revision } = response;
      checkTrip(tripId);
      const crash = data.crashes.get(clientId);
      if (crash?.tripId !== tripId || crash.driver !== employeeOf(context))
        throw new Refusal(404, "not_found", "No such crash of yours on this trip");
      if (!crash.responses.some((earlier) => earlier.revision === revision)) crash.responses.push(response);
      return answer(SafetyAckSchema, { accepted: [clientId] });
    });
}
