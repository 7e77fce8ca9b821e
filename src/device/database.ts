import { openDatabaseAsync } from "expo-sqlite";
import { createDatabaseLock, type Connection, type Database } from "./database-lock";
import { appState } from "./app-state";
import { systemClock } from "./clock";

/** Opens the file once more at every call: keep the handle and share it. */
export type OpenDatabase = (name: string) => Promise<Database>;

export const openDatabase: OpenDatabase = async (name) => {
  const file = await openDatabaseAsync(name);
  const connection: Connection = {
    run: (sql, parameters) => file.runAsync(sql, parameters),
    first: (sql, parameters) => file.getFirstAsync(sql, parameters),
    all: (sql, parameters) => file.getAllAsync(sql, parameters),
    script: (sql) => file.execAsync(sql),
    close: () => file.closeAsync(),
  };
  return createDatabaseLock(connection, { clock: systemClock, isActive: () => appState.isActive() });
};
