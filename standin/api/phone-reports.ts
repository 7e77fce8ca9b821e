import { DriverDiagnosticSchema } from "@tarvo/domain/delivery/diagnostics";
import { DriverNoticeAckSchema, DriverNoticeChoiceSchema } from "@tarvo/domain/delivery/driver-notice";
import { Hono } from "hono";
import { z } from "zod";
import { employeeOf, type Signed } from "../access";
import { answer, readBody } from "../answer";
import { type Platform } from "../platform-data";

/** What phones report beside the work: their troubles, and how drivers answered the duty notice. */
export function phoneReportsApi({ data }: Platform) {
  return new Hono<Signed>()
    .post("/v1/me/driver-diagnostics", async (context) => {
      const report = await readBody(context, DriverDiagnosticSchema);
      data.diagnostics.set(report.reportId, { ...report, driver: employeeOf(context) });
      return answer(z.object({ accepted: z.literal(true) }), { accepted: true });
    })
    .post("/v1/me/driver-notice-choices", async (context) => {
      const choice = await readBody(context, DriverNoticeChoiceSchema, "invalid_notice_receipt");
      data.noticeChoices.set(choice.clientId, { ...choice, driver: employeeOf(context) });
      return answer(DriverNoticeAckSchema, { clientId: choice.clientId });
    });
}
