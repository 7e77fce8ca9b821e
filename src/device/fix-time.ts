/**
 * The time of a fix by the phone's clock, since the stock module gives the satellites' time. On a phone whose clock
 * is slow, a fix would come from the future and be thrown away, so it is dated now. On one whose clock is fast, a fix
 * looks late, and nobody can tell how late it really is, so it is moved forward only as far as the server's clock is
 * behind the phone's.
 */
export const fixTimeOnPhone = (satellites: number, now: number, serverOffset: number): number =>
  Math.min(now, satellites + Math.max(0, -serverOffset));
