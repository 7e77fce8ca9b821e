/*
 * Wraps a phone's ports so that a test can act at the points where the app awaits the phone. Only
 * calls that answer with a promise count as steps.
 */
import { type Database, type Statements } from "../../device/database";
import { type Phone } from "../../device/phone";

/** A phone that calls `onStep` wherever the app waits for it: after each question and again with each answer. */
export function stepThrough(phone: Phone, onStep: () => void): Phone {
  const each = <Port extends object>(port: Port): Port =>
    Object.fromEntries(
      Object.entries(port).map(([name, call]) => [name, typeof call === "function" ? stepped(call) : call]),
    ) as Port;

  const stepped =
    (call: (...parameters: unknown[]) => unknown) =>
    (...parameters: unknown[]) => {
      const answer = call(...parameters);
      if (!(answer instanceof Promise)) return answer;
      onStep();
      // `finally` runs the step before the app gets the answer, and passes on value or error
      // alike.
      return answer.finally(onStep);
    };

  const steppedDatabase = (db: Database): Database => ({
    ...each(db),
    // The transaction is wrapped too, so statements inside it are steps of their own.
    exclusive: (work) => db.exclusive((tx: Statements) => work(each(tx))),
  });

  return {
    ...phone,
    secureStore: each(phone.secureStore),
    location: each(phone.location),
    permissions: each(phone.permissions),
    notifications: each(phone.notifications),
    openDatabase: async (name) => steppedDatabase(await phone.openDatabase(name)),
    sensorRangeModule: () => {
      const module = phone.sensorRangeModule();
      // A missing module stays missing, since `each` can't take null.
      return module && each(module);
    },
    fetch: stepped(phone.fetch as never) as typeof fetch,
  };
}
