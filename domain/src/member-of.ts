/** A type guard for a fixed list; a value of any other type is no member. */
export const memberOf =
  <Member extends string>(members: readonly Member[]) =>
  (value: unknown): value is Member =>
    members.includes(value as Member);
