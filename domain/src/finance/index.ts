export * from "./checkout/amounts.ts";
export * from "./checkout/buyers.ts";
export * from "./checkout/mobile-search.ts";
export * from "./checkout/numbers.ts";
export * from "./tax/vocabulary.ts";
