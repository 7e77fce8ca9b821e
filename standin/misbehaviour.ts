import { DATABASE_WAKING } from "@tarvo/domain/foundation/warm-up";
import { WRONG_SURFACE } from "@tarvo/domain/foundation/workspaces";
import { Refusal, refusalAnswer } from "./answer";

/** Runs `action` after `ms`. */
export type After = (ms: number, action: () => void) => unknown;

/** One way in which an exchange goes wrong; `act` has the platform do what was asked. */
export type Fault = (act: () => Promise<Response>, after: After) => Promise<Response>;

const refusal =
  (status: number, code: string, headers: HeadersInit = {}, details?: unknown): Fault =>
  async () =>
    refusalAnswer(new Refusal(status, code, "Told to misbehave", details), headers);

export const faults = {
  /** Acts at once and answers late: whoever gives up sooner does not know that it was done. */
  slow:
    (ms: number): Fault =>
    async (act, after) => {
      const answer = await act();
      await new Promise<void>((resolve) => after(ms, resolve));
      return answer;
    },
  /** Takes the request, does nothing and never answers. */
  silent: (() => new Promise<never>(() => undefined)) satisfies Fault,
  /** The request never arrives. */
  unreachable: (async () => {
    throw new TypeError("Network request failed");
  }) satisfies Fault,
  /** Acts, but the answer breaks off half way. */
  cutOff: (async (act) => cutInHalf(await act())) satisfies Fault,
  signedOut: refusal(401, "unauthorized"),
  forbidden: refusal(403, WRONG_SURFACE),
  /** A 403 by something between phone and platform, without an error code. */
  blocked: (async () => new Response("<h1>Forbidden</h1>", { status: 403 })) satisfies Fault,
  busy: (seconds: number) => refusal(429, "too_many_requests", { "Retry-After": String(seconds) }),
  failing: (status = 500): Fault => refusal(status, "internal_error"),
  waking: (seconds: number) => refusal(503, DATABASE_WAKING, {}, { retryAfterSeconds: seconds }),
};

/** Which requests a fault hits: all, unless told otherwise. */
export interface Aim {
  /** How many requests the fault hits at most. */
  times?: number;
  when?: (request: Request) => boolean;
  /** How likely a fitting request is to be hit, from 0 to 1. */
  chance?: number;
}

export function createMisbehaviour({ random, after }: { random: () => number; after: After }) {
  const plans = new Set<{ fault: Fault; left: number; aim: Aim }>();

  function faultFor(request: Request): Fault | null {
    for (const plan of plans) {
      const { when = () => true, chance = 1 } = plan.aim;
      if (plan.left <= 0 || !when(request) || (chance < 1 && random() >= chance)) continue;
      plan.left -= 1;
      return plan.fault;
    }
    return null;
  }

  return {
    /**
     * Has requests go wrong from now on; the first fault that fits a request hits it. Returns a function that ends
     * this.
     */
    misbehave(fault: Fault, aim: Aim = {}): () => void {
      const plan = { fault, left: aim.times ?? Infinity, aim };
      plans.add(plan);
      return () => void plans.delete(plan);
    },
    exchange(request: Request, act: () => Promise<Response>): Promise<Response> {
      const fault = faultFor(request);
      return fault ? untilAborted(request.signal, fault(act, after)) : act();
    },
  };
}

function untilAborted(signal: AbortSignal, work: Promise<Response>): Promise<Response> {
  return new Promise((resolve, reject) => {
    const giveUp = () => reject(signal.reason);
    work.then(resolve, reject);
    if (signal.aborted) giveUp();
    else signal.addEventListener("abort", giveUp, { once: true });
  });
}

async function cutInHalf(answer: Response): Promise<Response> {
  const bytes = new Uint8Array(await answer.arrayBuffer());
  let sent = false;
  const body = new ReadableStream({
    pull(stream) {
      if (sent) return stream.error(new TypeError("The connection was lost"));
      sent = true;
      stream.enqueue(bytes.subarray(0, bytes.length / 2));
    },
  });
  const { status, headers } = answer;
  return new Response(body, { status, headers });
}
