export * from "./approval-floor.ts";
export * from "./quotes/compare-specs.ts";
export * from "./quotes/names.ts";
export * from "./quotes/price-guidance.ts";
export * from "./quotes/rules.ts";
export * from "./quotes/specs.ts";
export * from "./quotes/vocabulary.ts";
export * from "./stock-age.ts";
