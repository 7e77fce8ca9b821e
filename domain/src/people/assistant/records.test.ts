/*
 * Tests which charts, proposed actions, push subscriptions and help requests the assistant
 * accepts. Charts are tried against hand-made steps that share one chart and two rows, each case
 * spreading its changes into a copy. Schemas are tried through `complaints` where the wording
 * counts, and through `safeParse` where a yes or no is enough.
 */
import { complaints } from "../../testing/complaints.ts";
import { type AssistantChart } from "../assistant-pieces.ts";
import { chartRows, isNoDataRow } from "./charts.ts";
import {
  HelpAskRequestSchema,
  helpAudioType,
  HelpTranscribeRequestSchema,
  helpVoiceSeconds,
} from "./help.ts";
import { AssistantActionInputSchema, PushSubscriptionSchema } from "./records.ts";

const id = "5f0e5a52-7a0c-4c55-9d5f-0d2f6a3c1b10";
const chart: AssistantChart = { stepRef: "s", type: "bar", x: "month", y: ["sales"], title: "Sales" };
/**
 * The null in the second month is the gap that several cases below depend on.
 */
const rows = [
  { month: "01", sales: 5, cost: 1 },
  { month: "02", sales: null, cost: 2 },
];
/**
 * The default `ref` equals the chart's `stepRef`, which ties the two together. The cast to `never`
 * lets such partial steps through the type check.
 */
const step = (changes: object = {}, ref = "s") =>
  ({ ref, status: "done", evidence: { columns: ["month", "sales", "cost"], rows }, ...changes }) as never;
/**
 * One row for each value, all in the same month and without a cost column.
 */
const having = (...values: unknown[]) =>
  step({ evidence: { columns: ["month", "sales"], rows: values.map((sales) => ({ month: "01", sales })) } });

// Both steps of the third case have the same `ref`, and the usable one comes second, so the first
// match decides. A gap is fine in a bar chart but not in a donut.
test.each([
  ["with a gap", {}, [step()], true],
  ["of a running step", {}, [step({ status: "running" })], false],
  ["of the first of two steps", {}, [having("x"), step()], false],
  ["with a column twice", { y: ["sales", "sales"] }, [step()], false],
  ["of an unknown column", { y: ["profit"] }, [step()], false],
  ["without any figure", {}, [having(null, null)], false],
  ["with an absent value", {}, [having(5, undefined)], false],
  ["as a donut with a gap", { type: "donut" }, [step()], false],
  ["as a donut", { type: "donut", y: ["cost"] }, [step()], true],
  ["as a donut below zero", { type: "donut" }, [having(5, -1)], false],
  ["by a category that is none", { x: "sales", y: ["cost"] }, [step()], false],
] as const)("a chart %s", (_, change, steps, drawn) => {
  expect(chartRows({ ...chart, ...change } as AssistantChart, steps) !== null).toBe(drawn);
});

test("a gap is a row of nulls", () => {
  // The second row still has a cost of 2, but the chart draws only sales, so the row counts as
  // empty.
  expect(rows.map((row) => isNoDataRow(chart, row))).toEqual([false, true]);
});

const action = { kind: "task", employeeId: id, title: "Call", text: "Call Ali", steps: ["Dial"] };

// The base action is a task with one step. Turned into a message it is refused until `steps` is
// emptied too; the complaint starts with a colon because it belongs to no field.
test.each([
  [{ dueAt: "2026-03-01T10:00:00+03:00" }, []],
  [{ dueAt: "", kind: "message" }, [": A message has no checklist or deadline"]],
  [{ dueAt: "", kind: "message", steps: [] }, []],
])("a proposal with %j is told: %j", (change, expected) => {
  expect(complaints(AssistantActionInputSchema, { ...action, ...change })).toEqual(expected);
});

test("notifications go only to secure addresses on the public web", () => {
  // The keys have exactly the lengths the schema demands, so only the address can decide.
  const accepts = (endpoint: string) =>
    PushSubscriptionSchema.safeParse({ endpoint, keys: { p256dh: "a".repeat(87), auth: "b".repeat(22) } })
      .success;
  expect(accepts("https://push.example.com/x")).toBe(true);
  const refused = ["http://push.example.com/x", "https://127.0.0.1:8443/restart", "https://erp.internal/"];
  expect(refused.filter(accepts)).toEqual([]);
});

test("a question comes last, from a page without its query", () => {
  const ask = (role: string, path: string) =>
    complaints(HelpAskRequestSchema, { messages: [{ role, content: "How?" }], context: { path } });
  expect(ask("user", "/orders")).toEqual([]);
  expect(ask("assistant", "/orders")).toEqual(["messages: The last message is the question"]);
  expect([ask("user", "/orders?q=1"), ask("user", "orders")].flat()).toEqual([
    "context.path: A path without a query",
    "context.path: A path without a query",
  ]);
});

test("voice clips", () => {
  // Nothing still counts as one second, and 1001 is rounded up to 2. The large second argument
  // lifts 5000 to 30.
  const seconds = [helpVoiceSeconds(0, 0), helpVoiceSeconds(1001, 10_000), helpVoiceSeconds(5000, 500_000)];
  expect(seconds).toEqual([1, 2, 30]);
  expect(["AUDIO/M4A; codecs=x", "audio/flac", "audio/webm"].map(helpAudioType)).toEqual([
    ...["audio/mp4", null, "audio/webm"],
  ]);
  const clip = { audio: "a".repeat(16), contentType: "audio/webm" };
  const accepts = (durationMs: number) =>
    HelpTranscribeRequestSchema.safeParse({ ...clip, durationMs }).success;
  // Both bounds, 300 and 61,000, are themselves allowed.
  expect([299, 300, 61_000, 61_001].map(accepts)).toEqual([false, true, true, false]);
});
