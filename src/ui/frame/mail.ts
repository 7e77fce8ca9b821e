import { type Me } from "@tarvo/domain/foundation/session-records";
import { type Locale } from "@tarvo/domain/foundation/vocabularies";
import { company } from "../../config";
import { type Session } from "../../core/session";
import { decodeJwtPayload } from "../../services/sign-in/jwt";

/**
 * The user whose mailbox can be opened; null if there is none, since only accounts of the production platform have a
 * mailbox.
 */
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

/**
 * Whether the mailbox belongs to the signed-in user. Test accounts have none, and nobody may read the mailbox of a user
 * whom he is viewing as.
 */
export function matchesMailUser(subject: string, me: Pick<Me, "sub" | "isTest" | "viewingAs">): boolean {
  return me.sub === subject && !me.isTest && me.viewingAs === null;
}

/**
 * The address of the mailbox. The part after "#" never leaves the phone; with it the mailbox checks that the same user
 * signs in there.
 */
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
