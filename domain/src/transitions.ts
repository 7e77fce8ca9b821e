/** From each state the states that may follow it, in the order in which they are offered. */
export type Transitions<State extends string> = Readonly<Record<State, readonly State[]>>;

/** The test "may it move from a to b?" for such a table; nothing moves from or to a state that isn't in it. */
export const canMoveBy =
  <State extends string>(transitions: Transitions<State>) =>
  (from: State, to: State): boolean =>
    Object.hasOwn(transitions, from) && transitions[from].includes(to);
