import { DatabaseSync } from "@photostructure/sqlite";
import { type Connection, type SqlValue } from "../database";

/** A real SQLite file in Node, with answers that come later, as on a phone. */
export function openSqliteFile(path: string, mayWrite: () => boolean): Connection {
  // Like the phone, it lets the app read damaged files.
  const file = new DatabaseSync(path, { defensive: false });
  const prepared = new Map<string, ReturnType<typeof file.prepare>>();
  const prepare = (sql: string) => {
    const statement = prepared.get(sql) ?? file.prepare(sql);
    prepared.set(sql, statement);
    return statement;
  };
  const answer = async <Result>(sql: string, run: () => Result): Promise<Result> => {
    await Promise.resolve();
    if (/(^|;)\s*(INSERT|UPDATE|REPLACE|DELETE|CREATE|ALTER)\b/i.test(sql) && !mayWrite()) {
      throw new Error("database or disk is full");
    }
    return run();
  };
  return {
    run: (sql, parameters) =>
      answer(sql, () => ({ changes: Number(prepare(sql).run(...parameters).changes) })),
    first: <Result>(sql: string, parameters: SqlValue[]) =>
      answer(sql, () => (prepare(sql).get(...parameters) ?? null) as Result | null),
    all: <Result>(sql: string, parameters: SqlValue[]) =>
      answer(sql, () => prepare(sql).all(...parameters) as Result[]),
    script: (sql) =>
      answer(sql, () => {
        file.exec(sql);
        // SQLite needn't wait for the disk, since nobody pulls the plug on this phone, and the tests would take much
        // longer.
        file.exec("PRAGMA synchronous = OFF");
      }),
    close: async () => {
      prepared.clear();
      // Statements not yet collected would keep the file locked by a transaction left open.
      if (file.isTransaction) file.exec("ROLLBACK");
      file.close();
    },
  };
}
