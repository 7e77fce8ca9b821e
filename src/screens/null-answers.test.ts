/*
 * Checks that the app's clients read a null from the server as an empty list or an absent field.
 * `answersOf` walks a zod schema and builds one full record, plus a pair for each place where null
 * may turn up: the record with null there, and the record that it should mean. Each pair is served
 * by clients whose server gives a fixed answer, and both readings must be equal. A field added to
 * one of the schemas is thus covered without a new test.
 */
import { SafetyAckSchema } from "@tarvo/domain/delivery/safety";
import { stop } from "@tarvo/domain/delivery/testing/trip";
import { DriverTripsSchema } from "@tarvo/domain/delivery/trips";
import { MeSchema } from "@tarvo/domain/foundation/session-records";
import { MyTasksSchema, WorkTaskMessagesSchema, WorkTaskSchema } from "@tarvo/domain/people/work-tasks";
import { VisitPreparationSchema } from "@tarvo/domain/sales/visits/visit-preparation";
import { z } from "zod";
import { createVirtualClock } from "../device/simulated/virtual-clock";
import { createApiClient } from "../services/platform/api-client";
import { createDriverApi } from "../services/platform/driver-api";
import { loadVisitPreparation } from "../visits/visit-preparation";
import { createWorkApi } from "./employee/tasks/work-api";

const ID = "0b9f7c1e-3a52-4c8e-9d57-2f6a1b3c4d5e";
const AT = "2026-03-02T05:00:00.000Z";
/**
 * Tried in this order for a single field, and the first that its schema accepts is used. A date
 * field refuses the ID and takes "2026-03-02", and a number that must be above 0 passes over 0 and
 * takes 1.
 */
const VALUES = [ID, "2026-03-02", AT, "0".repeat(64), 0, 1, true, "driver", null, stop(1).evidence.items];

/** A record with null in one place, and the record that it stands for. */
type Odd = [place: string, odd: unknown, meant: unknown];

/**
 * A record with everything that its schema knows, and that record with null in the place of one list or of one field
 * that may be absent.
 */
function answersOf(schema: unknown): { whole: unknown; odd: Odd[] } {
  // Unwrapped, so that the full record also fills the fields that may be absent.
  if (schema instanceof z.ZodOptional || schema instanceof z.ZodNullable) return answersOf(schema.unwrap());
  if (schema instanceof z.ZodArray) {
    // One row is enough: each odd row is wrapped in a list of its own.
    const row = answersOf(schema.element);
    return { whole: [row.whole], odd: row.odd.map(([place, odd, meant]) => [place, [odd], [meant]]) };
  }
  if (schema instanceof z.ZodObject) {
    const fields = Object.entries<z.ZodType>(schema.shape).map(([name, field]) => ({
      name,
      field,
      ...answersOf(field),
    }));
    // Built before the odd records, since each of them is this record with a single field
    // replaced.
    const whole = Object.fromEntries(fields.map((field) => [field.name, field.whole]));
    const odd = fields.flatMap(({ name, field, odd: within }) => {
      // A nullable field is left out, as null has a meaning of its own there, and so is a required
      // field that is no list. An optional list counts as optional, so its null stands for
      // undefined and not for [].
      const mayBeNull = field.isNullable() || !(field.isOptional() || field instanceof z.ZodArray);
      const own: Odd[] = mayBeNull ? [] : [["", null, field.isOptional() ? undefined : []]];
      return [...own, ...within].map(([place, value, meant]): Odd => [
        `${name} ${place}`.trim(),
        { ...whole, [name]: value },
        { ...whole, [name]: meant },
      ]);
    });
    return { whole, odd };
  }
  const values = schema instanceof z.ZodEnum ? schema.options : VALUES;
  // If no value fits, the field is undefined and drops out of the record, so a new kind of field
  // may need a new entry in `VALUES`.
  return { whole: values.find((value) => (schema as z.ZodType).safeParse(value).success), odd: [] };
}

/** The app's clients of a server that answers everything with `answer`. */
function clientsFor(answer: unknown) {
  // Each request gets the same answer, whatever its address. `Response.json` leaves out undefined
  // fields, which is how an absent field comes about.
  const options = {
    baseUrl: "https://api.test",
    clock: createVirtualClock(),
    getToken: async () => "token",
    fetchImpl: async () => Response.json(answer),
  };
  return { driver: createDriverApi(options), client: createApiClient(options) };
}

type Read = (clients: ReturnType<typeof clientsFor>) => Promise<unknown>;

/**
 * Fixed to a driver, because the record would otherwise get the first role that the schema lists.
 */
const Driver = MeSchema.extend({ role: z.literal("driver"), viewingAs: z.null() });
const noSafety = { tripId: ID, events: [], crashes: [], distances: [] };

describe.each<[string, z.ZodType, Read]>([
  ["the account", Driver, ({ driver }) => driver.dispatchDutyRequired(ID)],
  ["a day's trips", DriverTripsSchema, ({ driver }) => driver.trips("2026-03-02")],
  ["the receipt of driving events", SafetyAckSchema, ({ driver }) => driver.postSafety(noSafety)],
  ["a customer before a visit", VisitPreparationSchema, ({ client }) => loadVisitPreparation(client, ID)],
  ["tasks", MyTasksSchema, ({ client }) => createWorkApi(client).tasks()],
  [
    "a changed task",
    WorkTaskSchema,
    ({ client }) => createWorkApi(client).update(ID, { action: "received" }),
  ],
  ["older messages", WorkTaskMessagesSchema, ({ client }) => createWorkApi(client).messages(ID, "1")],
])("null stands for an empty list or an absent field in %s:", (_what, schema, read) => {
  // Read as an empty list, null for a driver's trips would end the sharing of his position.
  const odd = answersOf(schema).odd.filter(([place]) => place !== "trips");
  test.each(odd)("%s", async (_place, answer, meant) => {
    // Compares two readings instead of naming the expected result, so a client may reshape the
    // answer freely. A reading that throws fails the test, even if both would.
    expect(await read(clientsFor(answer))).toEqual(await read(clientsFor(meant)));
  });
});
