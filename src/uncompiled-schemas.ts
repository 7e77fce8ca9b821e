import { config } from "zod";

// Keeps zod from writing and compiling a parser at each schema's first use, which takes a third of a phone's cold
// start.
config({ jitless: true });
