/** For what may fail without consequence: the phone's log says what went wrong, and the work goes on. */
export function ignore(error: unknown): undefined {
  // Written into the bundle: a driver's daily build doesn't have this line, since a message may name an address.
  if (process.env.NODE_ENV === "development" || process.env.EXPO_PUBLIC_TRIAL === "1") {
    console.log("Went on after:", error);
  }
  // One text: the phone's log writes several as code, with their line breaks escaped.
  if (process.env.NODE_ENV === "production") console.log(`Went on after: ${traceOf(error)}`);
}

/** The same where a value is needed all the same. */
export function fallBackTo<Value>(value: Value) {
  return (error: unknown): Value => {
    ignore(error);
    return value;
  };
}

/** A line of a stack that names a place in the app's code. */
const PLACE = /^ +at [^()\n]* \(address at index\.android\.bundle:\d+:\d+\)$/gm;

/** How fields are named. Another key of a record may be a name, a number or a token, and isn't printed. */
const FIELD = /^[a-z][a-zA-Z_]*$/;
const fieldIn = (key: PropertyKey) =>
  typeof key === "number" || FIELD.test(String(key)) ? String(key) : "…";

/** What an error tells of the app alone: its name, the fields of a record that can't be read, and where it arose. */
function traceOf(error: unknown): string {
  if (!(error instanceof Error)) return typeof error;
  const { name, stack, issues = [] } = error as Error & { issues?: { path: PropertyKey[] }[] };
  const fields = issues.slice(0, 5).map(({ path }) => `  ${path.map(fieldIn).join(".")}`);
  return [name, ...fields, ...(stack?.match(PLACE) ?? [])].join("\n");
}
