export * from "./approval-floor.ts";
export * from "./stock-age.ts";
export * from "./quotes/price-guidance.ts";
