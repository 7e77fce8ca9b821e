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

/** What a schema says of a fault; `keys` are the fields that it doesn't know. */
interface Issue {
  path: PropertyKey[];
  keys?: string[];
  message: string;
}

/** The fields at fault, or what is wrong with the record as a whole. */
function faultsOf({ path, keys, message }: Issue): string[] {
  if (keys) return keys.map((key) => [...path, key].map(fieldIn).join("."));
  // A message may be printed, since only the one about unknown keys quotes the record; all others speak of the schema.
  return [path.map(fieldIn).join(".") || message];
}

/** What a driver's log may say of an error: its name, what can't be read, and its places in the code. */
function traceOf(error: unknown): string {
  if (!(error instanceof Error)) return typeof error;
  const { name, stack, issues = [] } = error as Error & { issues?: Issue[] };
  const faults = issues.flatMap(faultsOf).slice(0, 5);
  return [name, ...faults.map((fault) => `  ${fault}`), ...(stack?.match(PLACE) ?? [])].join("\n");
}
