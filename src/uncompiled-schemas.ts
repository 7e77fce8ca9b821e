import { config } from "zod";

// Otherwise zod writes a parser at each schema's first use and has it compiled: a third of a phone's cold start.
config({ jitless: true });
