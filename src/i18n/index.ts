export * from "./display";
export * from "./locales";
export * from "./translate";
export { ar } from "./ar";
export { bn } from "./bn";
export { type DriverKey, en, type TranslationKey } from "./en";
export { ur } from "./ur";
