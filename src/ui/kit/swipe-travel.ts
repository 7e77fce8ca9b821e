export const KNOB = 56;
/** How much room stays free at the end of the track. */
const END_MARGIN = 12;
const COMPLETE_AT = 0.9;
/** How far a finger may stray up or down. One that strays further is doing something else. */
export const MAX_DRIFT = 56;

export interface SwipeTravel {
  /** How far the knob is drawn from where it rests. */
  distance: number;
  /** Whether letting go here confirms. */
  complete: boolean;
}

export function swipeTravel(dx: number, dy: number, trackWidth: number, isRTL: boolean): SwipeTravel {
  const available = Math.max(0, trackWidth - KNOB - END_MARGIN);
  const distance = Math.min(Math.max(isRTL ? -dx : dx, 0), available);
  const complete = available >= KNOB && distance >= COMPLETE_AT * available && Math.abs(dy) <= MAX_DRIFT;
  return { distance, complete };
}
