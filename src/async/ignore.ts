/** For what may fail without consequence: the phone's log says what went wrong, and the work goes on. */
export function ignore(error: unknown): undefined {
  // A driver's build is made without this line, since a message may hold an address.
  if (process.env.NODE_ENV === "development" || process.env.EXPO_PUBLIC_TRIAL === "1") {
    console.log("Went on after:", error);
  }
  // One text, since the phone's log escapes the line breaks of several.
  if (process.env.NODE_ENV === "production") console.log(`Went on after: ${traceOf(error)}`);
}

/** Returns a handler that logs an error as `ignore` does, and goes on with `value`. */
export function fallBackTo<Value>(value: Value) {
  return (error: unknown): Value => {
    ignore(error);
    return value;
  };
}

/** A line of a stack that names a place in the app's code. */
const PLACE = /^ +at [^()\n]* \(address at index\.android\.bundle:\d+:\d+\)$/gm;

/** How fields are named. Any other key in a record may itself be a value, as a person's name is, and isn't printed. */
const FIELD = /^[a-z][a-zA-Z_]*$/;
const fieldIn = (key: PropertyKey) =>
  typeof key === "number" || FIELD.test(String(key)) ? String(key) : "…";

/** What a driver's log may say of an error: its name, the fields that can't be read, and its places in the code. */
function traceOf(error: unknown): string {
  if (!(error instanceof Error)) return typeof error;
  const { name, stack, issues = [] } = error as Error & { issues?: { path: PropertyKey[] }[] };
  const fields = issues.slice(0, 5).map(({ path }) => `  ${path.map(fieldIn).join(".")}`);
  return [name, ...fields, ...(stack?.match(PLACE) ?? [])].join("\n");
}
