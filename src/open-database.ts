import { ignore } from "./async/ignore";
import { core } from "./core";

// The first page waits for it. Whoever needs it finds out whether that failed.
core.services.getDb().catch(ignore);
