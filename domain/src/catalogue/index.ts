export * from "./approval-floor.ts";
export * from "./stock-age.ts";
