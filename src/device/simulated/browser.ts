import { accessibility } from "../accessibility";
import { appState } from "../app-state";
import { systemClock } from "../clock";
import { random } from "../random";
import { createTrackingHardware } from "./tracking-hardware";
import { type Route } from "./truck";

/**
 * What a browser lacks of a phone, for development: a truck that drives on the real clock, and all that tracks it.
 * `simulatedPhone` in the browser's console changes what happens to it.
 */
const { hardware, connect } = createTrackingHardware({
  clock: { ...systemClock, elapsed: () => performance.now() },
  uuid: random.uuid,
  isActive: appState.isActive,
});
Object.assign(globalThis, { simulatedPhone: { ...hardware, accessibility } });

const ROUND: Route = [
  { to: { lat: 24.6721, lng: 46.7405 }, kmh: 60 },
  { standMs: 240_000 },
  { to: { lat: 24.7136, lng: 46.6753 }, kmh: 80 },
  { standMs: 240_000 },
  { to: { lat: 24.6408, lng: 46.7728 }, kmh: 70 },
  { standMs: 600_000 },
];
hardware.truck.drive(Array.from({ length: 100 }, () => ROUND).flat());

export const simulated = connect({ clock: systemClock, appState, runTask: (work) => work() }, (port) => port);
