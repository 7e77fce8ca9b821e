export * from "./demand/statistics.ts";
export * from "./demand-basis.ts";
export * from "./item-costs.ts";
export * from "./item-health.ts";
export * from "./item-insights.ts";
export * from "./reorder-policy.ts";
