import { type VisitPreparation, VisitPreparationSchema } from "@tarvo/domain/sales/visits/visit-preparation";
import { ignore } from "../async/ignore";
import { type ApiClient, ApiError } from "../services/platform/api-client";
import { parseAnswer } from "../services/platform/read-answer";
import { isUnanswered } from "../services/sign-in/unanswered";
import { type PlannedVisit } from "./plan-answer";
import { visitRequest } from "./visit-request";

/**
 * What a representative should know before a visit. Without a network, in an ended session, while the server is in
 * trouble, if its answer can't be read or if it knows nothing of the customer, the entry of the day's plan is shown
 * instead.
 */
export async function loadVisitPreparation(
  client: ApiClient,
  customerNo: string,
  entry?: PlannedVisit | null,
): Promise<{ data: VisitPreparation; offline: boolean }> {
  const path = `/v1/customers/${encodeURIComponent(customerNo)}/visit-preparation?receivers=true`;
  let answer: unknown;
  try {
    answer = await visitRequest(client, path);
    return { data: parseAnswer(VisitPreparationSchema, answer), offline: false };
  } catch (error) {
    const status = error instanceof ApiError ? error.status : 0;
    // What is no JSON comes as text, and not from the platform.
    const isUnreadable = typeof answer === "object" && answer !== null;
    const isOffline = isUnanswered(error) || status >= 500 || isUnreadable;
    if (entry?.customerNo !== customerNo || !(isOffline || status === 404)) throw error;
    ignore(error);
    return { data: fromPlan(entry), offline: isOffline };
  }
}

function fromPlan({ customerNo, name, nameEn, district, districtEn }: PlannedVisit): VisitPreparation {
  return {
    customer: {
      customerNo,
      nameAr: name,
      nameEn: nameEn ?? null,
      district,
      districtEn,
      mobile: null,
    },
    visits: [],
    nearby: [],
  };
}
