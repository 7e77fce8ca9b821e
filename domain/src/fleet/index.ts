export * from "./vehicle-spec.ts";
