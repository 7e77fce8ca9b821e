import { type Me } from "@tarvo/domain/foundation/session-records";
import { type Locale } from "@tarvo/domain/foundation/vocabularies";
import { company } from "../../config";
import { type Session } from "../../core/session";
import { decodeJwtPayload } from "../../services/sign-in/jwt";

/** Whose mailbox can be opened: only accounts of the production platform have one. */
export function nativeMailSubject(
  mode: Session["mode"] | undefined,
  accessToken: string | null | undefined,
  apiBaseUrl: string,
  productionApi = company.productionApi,
): string | null {
  if (mode !== "cognito" || !accessToken || !productionApi || apiBaseUrl !== productionApi) return null;
  const subject = decodeJwtPayload(accessToken)?.sub;
  return typeof subject === "string" && subject !== "" ? subject : null;
}

/** Test accounts have no mailbox, and nobody reads that of a user he is viewing as. */
export function matchesMailUser(subject: string, me: Pick<Me, "sub" | "isTest" | "viewingAs">): boolean {
  return me.sub === subject && !me.isTest && me.viewingAs === null;
}

/** The part after "#" never leaves the phone; the mailbox compares it with who signs in there. */
export async function nativeMailUrl(
  language: Locale,
  subject: string,
  nonce: string,
  sha256: (text: string) => Promise<string>,
  mailbox = company.mailbox,
): Promise<string> {
  const digest = await sha256(`${nonce}:${subject}`);
  return `${mailbox}/mobile/?lang=${language}#native=${nonce}.${digest}`;
}
