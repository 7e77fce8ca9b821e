import { riyadhDateOf } from "@tarvo/domain/foundation/riyadh-time";
import { BigQuoteRemindersSchema } from "@tarvo/domain/sales/rep/big-quotes";
import { CapturedVisitSchema, VisitCaptureSchema } from "@tarvo/domain/sales/visits/visit-capture";
import { VisitPlanQuerySchema, VisitPlanSchema } from "@tarvo/domain/sales/visits/visit-plan";
import { VisitPreparationSchema } from "@tarvo/domain/sales/visits/visit-preparation";
import { type Context, Hono } from "hono";
import { employeeOf, type Signed } from "../access";
import { answer, check, readBody, Refusal } from "../answer";
import { namedId } from "../named-id";
import { type Platform } from "../platform-data";

/** A sales representative's day: whom to visit, what to know before, and what came of it. */
export function visitsApi({ data, now }: Platform) {
  const { sales } = data;
  return new Hono<Signed>()
    .get("/v1/me/visit-plan", (context) => {
      requireSalesman(context);
      const { date, limit } = check(VisitPlanQuerySchema, context.req.query());
      return answer(VisitPlanSchema, sales.planOf(date ?? riyadhDateOf(new Date(now())), limit));
    })
    .get("/v1/customers/:customerNo/visit-preparation", (context) => {
      requireSalesman(context);
      const withReceivers = context.req.query("receivers") === "true";
      return answer(VisitPreparationSchema, sales.prepare(context.req.param("customerNo"), withReceivers));
    })
    .post("/v1/visits", async (context) => {
      const salesman = requireSalesman(context);
      const visit = await readBody(context, VisitCaptureSchema);
      const { clientId, customerNo, accuracyM } = visit;
      if (customerNo !== null) sales.shopOf(customerNo);
      const known = sales.visits.get(clientId);
      if (known && known.salesman !== salesman) {
        throw new Refusal(409, "conflict", "Another visit was recorded under this id");
      }
      // A visit that is sent again is stored only once, since its phone merely hasn't heard that it arrived.
      if (!known) sales.visits.set(clientId, { salesman, visit });
      const id = namedId("visit", clientId);
      return answer(CapturedVisitSchema, {
        id,
        clientId,
        customerNo,
        shopNo: null,
        source: "app",
        accuracyM,
      });
    })
    .get("/v1/sales/big-quotes", (context) => {
      requireSalesman(context);
      return answer(BigQuoteRemindersSchema, { rows: sales.dueQuotations() });
    });
}

function requireSalesman(context: Context<Signed>): string {
  if (context.get("caller").person.role === "salesman") return employeeOf(context);
  throw new Refusal(403, "forbidden", "This account visits no customers");
}
