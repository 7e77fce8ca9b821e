import { ErrorSchema } from "@tarvo/domain/foundation/session-records";
import { type Context } from "hono";
import { z } from "zod";

/** A good answer. One that breaks its own record is the platform's mistake, never the phone's problem. */
export function answer<Schema extends z.ZodType>(schema: Schema, value: z.input<Schema>): Response {
  return Response.json(schema.parse(value));
}

/** Thrown where a request can't be served; the phone gets it as an error body. */
export class Refusal extends Error {
  override readonly name = "Refusal";

  constructor(
    readonly status: number,
    readonly code: string,
    message: string,
    readonly details?: unknown,
  ) {
    super(message);
  }
}

export function refusalAnswer({ status, code, message, details }: Refusal, headers?: HeadersInit): Response {
  return Response.json(ErrorSchema.parse({ error: { code, message, details } }), { status, headers });
}

export async function readBody<Schema extends z.ZodType>(
  context: Context,
  schema: Schema,
  code = "bad_request",
): Promise<z.output<Schema>> {
  return check(schema, await context.req.json().catch(() => null), code);
}

export function check<Schema extends z.ZodType>(
  schema: Schema,
  value: unknown,
  code = "bad_request",
): z.output<Schema> {
  const read = schema.safeParse(value);
  if (!read.success) throw new Refusal(400, code, z.prettifyError(read.error));
  return read.data;
}
