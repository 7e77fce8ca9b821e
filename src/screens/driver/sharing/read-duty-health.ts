import { type Tracking } from "../../../tracking";
import { readBackgroundSettings } from "./background-settings";
import { describeHealth, type DutyHealth } from "./tracking-health";

/** How the tracking of a driver's shift is doing on this phone. */
export async function readDutyHealth(
  subject: string,
  { readDutyRecording, native }: Pick<Tracking, "readDutyRecording" | "native">,
): Promise<DutyHealth> {
  return describeHealth({ ...(await readDutyRecording(subject)), settings: readBackgroundSettings(native) });
}
