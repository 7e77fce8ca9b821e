export * from "./stock-age.ts";
