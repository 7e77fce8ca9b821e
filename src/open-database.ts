import { ignore } from "./async/ignore";
import { core } from "./core";

// Opens the database at once, since the first page waits for it. A failure is ignored here: each later use meets it
// again.
core.services.getDb().catch(ignore);
