import { openDatabaseAsync } from "expo-sqlite";
import { appState } from "./app-state";
import { systemClock } from "./clock";
import { createDatabaseLock } from "./database-lock";

export type SqlValue = string | number | null;
export type Row = Record<string, SqlValue>;

export interface Statements {
  run(sql: string, parameters?: SqlValue[]): Promise<{ changes: number }>;
  first<Result = Row>(sql: string, parameters?: SqlValue[]): Promise<Result | null>;
  all<Result = Row>(sql: string, parameters?: SqlValue[]): Promise<Result[]>;
}

/** One open file, without any order between its callers. */
export interface Connection {
  run(sql: string, parameters: SqlValue[]): Promise<{ changes: number }>;
  first<Result>(sql: string, parameters: SqlValue[]): Promise<Result | null>;
  all<Result>(sql: string, parameters: SqlValue[]): Promise<Result[]>;
  script(sql: string): Promise<void>;
  close(): Promise<void>;
}

export interface Database extends Statements {
  /** Several statements without parameters. */
  script(sql: string): Promise<void>;
  /**
   * One immediate transaction: committed when `work` resolves, rolled back when it fails. Everybody else's
   * statements wait for its end, so `work` awaits only `tx`; a plain statement there would wait for itself.
   */
  exclusive<Result>(work: (tx: Statements) => Promise<Result>): Promise<Result>;
  close(): Promise<void>;
}

/** Opens the file once more at every call: keep the handle and share it. */
export type OpenDatabase = (name: string) => Promise<Database>;

export const openDatabase: OpenDatabase = async (name) => {
  // Each handle gets its own connection: a shared one would die with whichever handle is forgotten first, and two
  // locks would not keep order on it.
  const file = await openDatabaseAsync(name, { useNewConnection: true });
  const connection: Connection = {
    run: (sql, parameters) => file.runAsync(sql, parameters),
    first: (sql, parameters) => file.getFirstAsync(sql, parameters),
    all: (sql, parameters) => file.getAllAsync(sql, parameters),
    script: (sql) => file.execAsync(sql),
    close: () => file.closeAsync(),
  };
  return createDatabaseLock(connection, { clock: systemClock, isActive: () => appState.isActive() });
};
