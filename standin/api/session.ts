import { MeSchema } from "@tarvo/domain/foundation/session-records";
import { Hono } from "hono";
import { type Signed } from "../access";
import { answer } from "../answer";

/** Who is signed in. */
export function sessionApi() {
  return new Hono<Signed>().get("/v1/me", (context) => {
    const { person, surface } = context.get("caller");
    const { sub, email, nameAr, nameEn, role, branchCode, employeeCode, isTest, dutyTracking } = person;
    return answer(MeSchema, {
      sub,
      email,
      name: nameAr,
      nameEn,
      role,
      branchScope: branchCode === null ? [] : [branchCode],
      employeeCode,
      surface,
      isTest,
      dutyTracking,
      viewingAs: null,
    });
  });
}
