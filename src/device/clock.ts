import { type Clock } from "../async/clock";
import { appState } from "./app-state";
import { createBackgroundClock } from "./background-clock";
import { positionModule } from "./position-module";

const timers: Clock = {
  now: () => Date.now(),
  after: (ms, action) => {
    const timer = setTimeout(action, ms);
    return () => clearTimeout(timer);
  },
};

const sleep = positionModule?.sleep?.bind(positionModule);

export const systemClock: Clock = sleep
  ? createBackgroundClock(timers, { elapsed: () => performance.now(), appState, sleep })
  : timers;
