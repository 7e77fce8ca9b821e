import { type VisitPreparation, VisitPreparationSchema } from "@tarvo/domain/sales/visits/visit-preparation";
import { TimeLimitError } from "../async/time-limit";
import { type ApiClient, ApiError, NoAnswerError } from "../services/platform/api-client";
import { SignInUnreachableError } from "../services/sign-in/sign-in-unreachable";
import { type PlannedVisit } from "./plan-answer";
import { visitRequest } from "./visit-request";

const OFFLINE = [NoAnswerError, TimeLimitError, SignInUnreachableError];

/**
 * What a representative should know before a visit. Without a network, in an ended session or if the server knows
 * nothing of the customer, the entry of the day's plan is shown instead.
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
  } catch (error) {
    const status = error instanceof ApiError ? error.status : null;
    const isOffline = status === 401 || OFFLINE.some((kind) => error instanceof kind);
    const isUnknown = status === 404;
    if (entry?.customerNo !== customerNo || !(isOffline || isUnknown)) throw error;
    return { data: fromPlan(entry), offline: isOffline };
  }
  return { data: VisitPreparationSchema.parse(answer), offline: false };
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
