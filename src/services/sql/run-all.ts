import { type Statements } from "../../device/database";

/** Statements without parameters, in their order. At the app's start they go to the phone as one script instead. */
export async function runAll(db: Statements, statements: readonly string[]): Promise<void> {
  for (const sql of statements) await db.run(sql);
}
