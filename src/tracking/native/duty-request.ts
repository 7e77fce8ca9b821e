/*
 * Turns the phone's raw answer about its adaptive recording into one of three kinds: unavailable,
 * inactive or a checked request.
 */
import { ignore } from "../../async/ignore";
import { type LocationPort } from "../../device/location";
import { DutyRequestSchema, type NativeDutyRequest } from "../base/location-extensions";

/** What the phone's adaptive recording does right now. Never fails. */
export async function readNativeDutyRequest(location: LocationPort): Promise<NativeDutyRequest> {
  if (!location.getTarvoDutyRequestStateAsync) return { kind: "unavailable" };
  try {
    // Awaited inside the try, so that a rejected call and an answer the schema refuses both end as
    // unavailable.
    const answer = await location.getTarvoDutyRequestStateAsync();
    if (answer === null) return { kind: "inactive" };
    return { kind: "request", ...DutyRequestSchema.parse(answer) };
  } catch (error) {
    ignore(error);
    return { kind: "unavailable" };
  }
}
