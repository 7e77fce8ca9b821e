/**
 * A fix of the stock module carries the satellites' time. On a phone whose clock is slow it would come from the future
 * and be thrown away. On one whose clock is fast it looks late; how late it really is nobody can tell, so it is moved
 * forward only as far as the server's clock is behind the phone's, too.
 */
export const fixTimeOnPhone = (satellites: number, now: number, serverOffset: number): number =>
  Math.min(now, satellites + Math.max(0, -serverOffset));
