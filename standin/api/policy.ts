import { PolicyChoiceInput, PolicyStatus, TermsReceiptInput } from "@tarvo/domain/people/policy-records";
import { Hono } from "hono";
import { TERMS_VERSION } from "../../src/screens/employee/terms/policy-text";
import { type Signed } from "../access";
import { answer, readBody, Refusal } from "../answer";
import { type Platform } from "../platform-data";

/** Who has accepted the workplace terms, and what else each user allows. */
export function policyApi({ data, now }: Platform) {
  const { acceptances } = data;
  const statusOf = (user: string): PolicyStatus => {
    const none = { acceptedAt: null, workflowMetrics: false, pilotFeedback: false };
    return { version: TERMS_VERSION, ...(acceptances.get(user) ?? none) };
  };

  // A phone with older terms learns the version in force from the answer.
  return new Hono<Signed>()
    .get("/v1/me/policy", (context) => answer(PolicyStatus, statusOf(context.get("caller").person.sub)))
    .post("/v1/me/policy/accept", async (context) => {
      const { version } = await readBody(context, TermsReceiptInput);
      const { sub } = context.get("caller").person;
      const status = statusOf(sub);
      if (version === TERMS_VERSION && !status.acceptedAt) {
        acceptances.set(sub, { ...status, acceptedAt: new Date(now()).toISOString() });
      }
      return answer(PolicyStatus, statusOf(sub));
    })
    .put("/v1/me/policy/choice", async (context) => {
      const { version, purpose, allowed } = await readBody(context, PolicyChoiceInput);
      const { sub } = context.get("caller").person;
      const status = statusOf(sub);
      if (!status.acceptedAt) throw new Refusal(409, "conflict", "Accept the terms first");
      if (version === TERMS_VERSION) acceptances.set(sub, { ...status, [purpose]: allowed });
      return answer(PolicyStatus, statusOf(sub));
    });
}
