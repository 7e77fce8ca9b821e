import { DbHealthSchema } from "@tarvo/domain/foundation/warm-up";
import { Hono } from "hono";
import { type AccessOptions, requireCaller, type Signed } from "./access";
import { answer, Refusal, refusalAnswer } from "./answer";
import { drivingSafetyApi } from "./api/driving-safety";
import { dutyApi } from "./api/duty";
import { phoneReportsApi } from "./api/phone-reports";
import { photosApi, photoStorage } from "./api/photos";
import { policyApi } from "./api/policy";
import { sessionApi } from "./api/session";
import { tripStepsApi } from "./api/trip-steps";
import { tripsApi } from "./api/trips";
import { visitsApi } from "./api/visits";
import { workTasksApi } from "./api/work-tasks";
import { type After, createMisbehaviour } from "./misbehaviour";
import { openPlatformData, type Platform } from "./platform-data";

export interface PlatformOptions extends AccessOptions {
  now: () => number;
  /** Numbers from 0 up to 1, for what goes wrong by chance. */
  random: () => number;
  /** The timer behind late answers. */
  after?: After;
}

/** The company's platform as a request handler; its state lives as long as this object. */
export function createPlatform(options: PlatformOptions) {
  const { now, random, after = (ms, action) => setTimeout(action, ms) } = options;
  const platform: Platform = { data: openPlatformData(now), now };
  const { misbehave, exchange } = createMisbehaviour({ random, after });

  const signedIn = new Hono<Signed>().use(requireCaller(options));
  const driving = [tripsApi, tripStepsApi, photosApi, dutyApi, phoneReportsApi, drivingSafetyApi];
  const groups = [sessionApi, ...driving, workTasksApi, visitsApi, policyApi];
  for (const group of groups) signedIn.route("/", group(platform));

  const api = new Hono()
    .get("/v1/health/db", () => answer(DbHealthSchema, { status: "ready" }))
    .route("/", photoStorage(platform))
    .route("/", signedIn)
    .notFound(() => refusalAnswer(new Refusal(404, "not_found", "No such address")))
    .onError((error) => {
      if (error instanceof Refusal) return refusalAnswer(error);
      // Left unhandled on purpose, so that the platform's own mistake shows and doesn't pass for a server in trouble.
      void Promise.reject(error);
      return refusalAnswer(new Refusal(500, "internal_error", String(error)));
    });

  const answerRequest: typeof fetch = async (input, init) => {
    const request = input instanceof Request && !init ? input : new Request(input, init);
    const response = await exchange(request, async () => api.fetch(request));
    response.headers.set("Date", new Date(now()).toUTCString());
    return response;
  };

  return {
    fetch: answerRequest,
    /** What the platform knows: a test compares it with what the driver was told. */
    data: platform.data,
    misbehave,
  };
}
