export * from "./dispatch/tracker-feed.ts";
export * from "./vehicle-spec.ts";
