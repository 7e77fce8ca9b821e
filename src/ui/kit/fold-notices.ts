/**
 * Chooses which notices to show. Dangers are always shown. Of three or more others only the first is, until the driver
 * asks for the rest.
 */
export function foldNotices<Notice extends { tone: string }>(
  notices: readonly Notice[],
  expanded: boolean,
): { shown: readonly Notice[]; folded: number } {
  const calm = notices.filter(({ tone }) => tone !== "danger");
  if (expanded || calm.length < 3) return { shown: notices, folded: 0 };
  const shown = notices.filter((notice) => notice.tone === "danger" || notice === calm[0]);
  return { shown, folded: calm.length - 1 };
}
