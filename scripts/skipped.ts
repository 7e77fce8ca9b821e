/** The exit status of a check that this machine lacks something for. */
export const SKIPPED = 75;
