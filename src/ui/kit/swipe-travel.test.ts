import { swipeTravel } from "./swipe-travel";

test.each([
  {
    what: "far enough, with some drift",
    swipe: [209, 40, 300, false],
    travel: { distance: 209, complete: true },
  },
  { what: "a point too short", swipe: [208, 0, 300, false], travel: { distance: 208, complete: false } },
  { what: "too much drift", swipe: [232, -57, 300, false], travel: { distance: 232, complete: false } },
  { what: "beyond the end", swipe: [500, 0, 300, false], travel: { distance: 232, complete: true } },
  {
    what: "leftwards where people read so",
    swipe: [-209, 0, 300, true],
    travel: { distance: 209, complete: true },
  },
  { what: "rightwards there", swipe: [209, 0, 300, true], travel: { distance: 0, complete: false } },
  {
    what: "on a track too short to mean it",
    swipe: [60, 0, 123, false],
    travel: { distance: 55, complete: false },
  },
] as const)("$what", ({ swipe: [dx, dy, width, isRTL], travel }) => {
  expect(swipeTravel(dx, dy, width, isRTL)).toEqual(travel);
});
