import * as z from "zod";
import { uuid } from "../../fields.ts";

export const employeeReference = z.strictObject({
  id: uuid,
  name: z.string(),
  nameEn: z.string().nullish(),
});

export const locationReference = z.strictObject({
  code: z.string(),
  nameAr: z.string(),
  nameEn: z.string(),
});

/** A key as a client names it: the server may open only keys that it handed out to that client. */
export const storedFileKey = z.string().min(1).max(256);
