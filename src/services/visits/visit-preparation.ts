import { type VisitPlanItem } from "@tarvo/domain/sales/visits/visit-plan";
import { type VisitPreparation, VisitPreparationSchema } from "@tarvo/domain/sales/visits/visit-preparation";
import { type ApiClient, ApiError, visitRequest } from "../platform/api-client";

/**
 * What a representative should know before a visit. Without a network, or for a customer the server has
 * nothing on, the entry of the day's plan stands in.
 */
export async function loadVisitPreparation(
  client: ApiClient,
  customerNo: string,
  entry?: VisitPlanItem | null,
): Promise<{ data: VisitPreparation; offline: boolean }> {
  const path = `/v1/customers/${encodeURIComponent(customerNo)}/visit-preparation?receivers=true`;
  let answer: unknown;
  try {
    answer = await visitRequest(client, path);
  } catch (error) {
    const answered = error instanceof ApiError;
    if (entry?.customerNo !== customerNo || (answered && error.status !== 404)) throw error;
    return { data: fromPlan(entry), offline: !answered };
  }
  return { data: VisitPreparationSchema.parse(answer), offline: false };
}

function fromPlan({ customerNo, name, nameEn, district, districtEn }: VisitPlanItem): VisitPreparation {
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
