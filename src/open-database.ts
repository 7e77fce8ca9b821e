import { ignore } from "./async/ignore";
import { getDb } from "./core";

// The first page waits for it. Whoever needs it finds out whether that failed.
getDb().catch(ignore);
