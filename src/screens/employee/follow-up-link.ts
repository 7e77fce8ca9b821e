import { type QuoteReminder } from "@tarvo/domain/people/work-tasks";

/** Where the sales workspace, if it has an address, opens a quotation's follow-up. */
export function followUpLink(
  workspace: string | null,
  { source, id }: Pick<QuoteReminder, "source" | "id">,
): string | null {
  return workspace && `${workspace}?followUp=big-${source}-${id}`;
}
