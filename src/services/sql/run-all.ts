import { type Statements } from "../../device/database";

/** Statements without parameters, in their order. */
export async function runAll(db: Statements, statements: readonly string[]): Promise<void> {
  for (const sql of statements) await db.run(sql);
}
