import { DriverDutyAckSchema, DriverDutyBatchSchema } from "@tarvo/domain/delivery/duty";
import { Hono } from "hono";
import { employeeOf, type Signed } from "../access";
import { answer, readBody, Refusal } from "../answer";
import { takeDutyBatch } from "../duty-rules";
import { type Platform } from "../platform-data";

/** A driver's shift: its turns and the positions in between. */
export function dutyApi({ data, now }: Platform) {
  return new Hono<Signed>().post("/v1/me/driver-duty", async (context) => {
    const batch = await readBody(context, DriverDutyBatchSchema);
    const receipt = DriverDutyAckSchema.parse(takeDutyBatch(data, employeeOf(context), batch, now()));
    const holdsAll = receipt.accepted.length === 0 && receipt.held?.length;
    if (holdsAll) throw new Refusal(409, "duty_batch_held", "Duty batch held", receipt);
    return answer(DriverDutyAckSchema, receipt);
  });
}
