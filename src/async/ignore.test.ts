import { z } from "zod";
import { ignore } from "./ignore";

const address = "12 King Fahd Rd";

const refusedRecord = () => {
  const Stop = z.object({ status: z.literal("pending") });
  const Day = z.object({ trips: z.array(z.object({ stops: z.array(Stop) })) });
  return Day.safeParse({ trips: [{ stops: [{ status: address }] }] }).error;
};
const refusedKey = () =>
  z.object({ dropped: z.record(z.string(), z.number()) }).safeParse({ dropped: { [address]: null } }).error;
const refusedAnswer = () => z.object({ accepted: z.array(z.string()) }).safeParse([address]).error;
const brokenRule = () =>
  z
    .object({ held: z.array(z.string()) })
    .refine(({ held }) => held.length === 0, "Invalid receipt")
    .safeParse({ held: [address] }).error;
const unknownFields = () =>
  z.object({ site: z.strictObject({}) }).safeParse({ site: { gate: 1, [address]: 2 } }).error;
/** An error whose stack is written as the phone's JavaScript engine writes it. */
const failedStep = () => {
  const error = new TypeError(address);
  const places = [
    `TypeError: ${address}`,
    `    at ${address} (address at home:24:46)`,
    "    at sendStep (address at index.android.bundle:1:713330)",
    "    at apply (native)",
    "    at anonymous (address at index.android.bundle:1:9)",
  ];
  return Object.assign(error, { stack: places.join("\n") });
};

test.each([
  ["an unreadable record", refusedRecord(), "ZodError\n  trips.0.stops.0.status"],
  ["a record whose key may be a value", refusedKey(), "ZodError\n  dropped.…"],
  ["a list for a record", refusedAnswer(), "ZodError\n  Invalid input: expected object, received array"],
  ["a record that breaks a rule", brokenRule(), "ZodError\n  Invalid receipt"],
  ["unknown fields", unknownFields(), "ZodError\n  site.gate\n  site.…"],
  [
    "a failed step",
    failedStep(),
    "TypeError\n" +
      "    at sendStep (address at index.android.bundle:1:713330)\n" +
      "    at anonymous (address at index.android.bundle:1:9)",
  ],
  ["a text", address, "string"],
])("a driver's build says of %s where it arose, and nothing that it holds", (_what, error, said) => {
  const log = jest.spyOn(console, "log").mockImplementation();
  const build = jest.replaceProperty(process, "env", { ...process.env, NODE_ENV: "production" });
  ignore(error);
  expect(log.mock.calls).toEqual([[`Went on after: ${said}`]]);
  build.restore();
  log.mockRestore();
});
