import { type TranslationKey } from "../../../i18n/en";

const STOP_SCENES = [
  "driver.stopStatus.pending",
  "driver.stopStatus.en_route",
  "driver.stopStatus.arrived",
  "driver.stopStatus.delivered",
  "driver.stopStatus.failed",
  "driver.stopStatus.skipped",
] as const;

/** The scenes of the gallery, in the order of its list. Each scene's name is also the key of its title. */
export const scenes = [
  "driver.day.today",
  "common.loading",
  "driver.load.heading",
  "driver.load.allLoaded",
  ...STOP_SCENES,
  "driver.handover.title",
  "driver.stop.fail",
  "driver.failure.pickReason",
  "driver.duty.read",
  "driver.duty.off",
  "driver.duty.on",
  "driver.duty.trackingOff",
  "driver.safety.question",
  "driver.safety.answeredOk",
  "driver.safety.answeredHelp",
  "driver.safety.alertQueued",
  "driver.safety.alertSent",
  "driver.finish.title",
  "driver.safety.olderSummary",
  "driver.finish.waitUndo",
  "driver.finish.confirmTitle",
  "driver.trip.finished",
  "driver.noTrips.title",
  "driver.noCache.title",
  "driver.offline",
  "driver.loadError",
  "driver.crash.title",
  "driver.help.contacts",
] as const satisfies readonly TranslationKey[];
export type Scene = (typeof scenes)[number];

/** Shows a scene, or with null the list of all scenes. */
export type ShowScene = (scene: Scene | null) => void;

const ORIGINS = STOP_SCENES.slice(0, 3);
export const FIRST_ORIGIN: Scene = "driver.stopStatus.arrived";

/** The scene to which the sample forms lead back: the open stop that was shown last. */
export function originAfter(origin: Scene, next: Scene | null): Scene {
  if (next === null) return FIRST_ORIGIN;
  return ORIGINS.some((scene) => scene === next) ? next : origin;
}
