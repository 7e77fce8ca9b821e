/** For what may fail without consequence: a debug build says in its log what went wrong, and the work goes on. */
export function ignore(error: unknown): undefined {
  // Written into the bundle: a release has neither the line nor what it would tell.
  if (process.env.NODE_ENV === "development") console.log("Went on after:", error);
}

/** The same where a value is needed all the same. */
export function fallBackTo<Value>(value: Value) {
  return (error: unknown): Value => {
    ignore(error);
    return value;
  };
}
