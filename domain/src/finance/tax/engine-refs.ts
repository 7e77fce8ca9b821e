import { APPROVALS_DATABASES } from "../checkout/approvals.ts";
import { EngineRefSchema } from "./documents.ts";

/** The platform's own databases. */
export const TARVO_DATABASES = APPROVALS_DATABASES;
export type TarvoDatabase = (typeof TARVO_DATABASES)[number];

/** The letter with which a reference begins, by the database that the reference belongs to. */
export const REF_DATABASE_LETTERS = { sandbox: "t", main: "r" } as const satisfies Record<
  TarvoDatabase,
  string
>;

/** What a reference can name: an invoice, a credit note, a payment or a journal entry. */
export const ENGINE_REF_KINDS = ["inv", "cn", "pay", "jrn"] as const;
export type EngineRefKind = (typeof ENGINE_REF_KINDS)[number];

/** Makes the reference of a document, payment or journal entry: "r.BR-1.inv.42" for invoice 42 at BR-1. */
export function engineRef(
  database: TarvoDatabase,
  location: string,
  kind: EngineRefKind,
  id: string,
): string {
  checkPart("location code", location);
  checkPart("id", id);
  const ref = [REF_DATABASE_LETTERS[database], location, kind, id].join(".");
  if (EngineRefSchema.safeParse(ref).success) return ref;
  throw new Error(`The ${kind} ref for location ${location} is longer than 64 characters`);
}

/** Refuses a part that has a dot, since dots separate the four parts of a reference. */
function checkPart(name: string, part: string): void {
  if (!/^[\w:-]+$/.test(part)) {
    throw new Error(`A ref's ${name} is letters, digits, _, : or -, not "${part}"`);
  }
}

export function refDatabase(ref: string): TarvoDatabase | null {
  return TARVO_DATABASES.find((database) => ref.startsWith(`${REF_DATABASE_LETTERS[database]}.`)) ?? null;
}
