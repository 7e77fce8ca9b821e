/** What must stay fast, beside the least that it could take, measured in the same run. */
export interface Measure {
  name: string;
  ms: number;
  baseline: string;
  baselineMs: number;
  /** Within the limits set for it. */
  ok: boolean;
}
