/** Whether a visit's answers contradict each other. Each record says so in its own words, at its own field. */

export const nextStepDisagrees = (visit: { nextAction: string; nextActionCode: string | null }): boolean =>
  visit.nextActionCode !== null && (visit.nextActionCode === "none") !== (visit.nextAction === "none");

export const followUpDateDisagrees = (visit: {
  nextAction: string;
  nextActionDate: string | null;
}): boolean => (visit.nextAction === "none") !== (visit.nextActionDate === null);

export const complaintDisagrees = (visit: {
  hadPriceComplaint: boolean | null;
  priceComplaint: object | null;
}): boolean => (visit.hadPriceComplaint === true) !== (visit.priceComplaint !== null);

/**
 * Whether a visit breaks the rule that it has either a whole position with its accuracy or a reason for having none.
 */
export const lacksPositionOrReason = (
  { lat, lng, accuracyM }: { lat: number | null; lng: number | null; accuracyM: number | null },
  reason: string | null,
): boolean => [lat, lng, accuracyM].some((part) => (part === null) !== (reason !== null));
