import { COMPANY_MAIL_DOMAIN } from "./settings.ts";

const sharedMailboxes: readonly string[] = [
  "admin",
  "dmarc",
  "postmaster",
  "abuse",
  "no-reply",
  "noreply",
  "bounce",
  "mailer-daemon",
];

/** Whether `value` is an address at the firm's own mail domain; never while that domain is not set. */
export function isCompanySignIn(value: unknown, domain = COMPANY_MAIL_DOMAIN): value is string {
  return companyMailbox(value, domain) !== null;
}

/** Like `isCompanySignIn`, but without "admin@", "postmaster@" and the like. "sales@" passes. */
export function canPrepareStaffAccess(value: unknown, domain = COMPANY_MAIL_DOMAIN): value is string {
  const mailbox = companyMailbox(value, domain);
  return mailbox !== null && !sharedMailboxes.includes(mailbox);
}

function companyMailbox(value: unknown, domain: string): string | null {
  if (typeof value !== "string" || domain === "") return null;
  const [mailbox = "", host, ...rest] = value.toLowerCase().split("@", 3);
  const valid = mailbox !== "" && !/\s/.test(mailbox) && rest.length === 0;
  return valid && host === domain.toLowerCase() ? mailbox : null;
}
