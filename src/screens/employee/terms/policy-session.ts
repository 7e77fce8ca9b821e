import { type Locale } from "@tarvo/domain/foundation/vocabularies";
import {
  type PolicyChoiceInput,
  type PolicyPurpose,
  PolicyStatus,
  type TermsReceiptInput,
} from "@tarvo/domain/people/policy-records";
import { type z } from "zod";
import { fallBackTo, ignore } from "../../../async/ignore";
import { createState } from "../../../async/state";
import { isUnanswered } from "../../../services/sign-in/unanswered";

export type PolicyAction = "read" | "accept" | { purpose: PolicyPurpose; allowed: boolean };

export interface PolicyRequest {
  path: string;
  method: "GET" | "POST" | "PUT";
  json?: z.infer<typeof TermsReceiptInput> | z.infer<typeof PolicyChoiceInput>;
}

export function policyRequest(action: PolicyAction, version: string, language: Locale): PolicyRequest {
  if (action === "read") return { path: "/v1/me/policy", method: "GET" };
  if (action === "accept") {
    return { path: "/v1/me/policy/accept", method: "POST", json: { version, language, accepted: true } };
  }
  const { purpose, allowed } = action;
  return { path: "/v1/me/policy/choice", method: "PUT", json: { version, language, purpose, allowed } };
}

export interface PolicyState {
  /** Whether an action is running. Also true before the first action, since nothing is known until that has ended. */
  busy: boolean;
  accepted: boolean;
  workflowMetrics: boolean;
  pilotFeedback: boolean;
  /** "changed" means that the server's record is about other terms. */
  problem: null | "changed" | "error";
  /** Whether the server has confirmed the last acceptance or choice. */
  saved: boolean;
}

export interface PolicySessionOptions {
  version: string;
  /** Sends a request and returns the body of the answer. */
  request: (request: PolicyRequest) => Promise<unknown>;
  /** Whether this phone remembers an acceptance. */
  readCached: () => Promise<boolean>;
  remember: (accepted: boolean) => Promise<void>;
  /** A wait that ends when an answer has taken so long that the stored acceptance counts instead. */
  patience: () => Promise<void>;
}

export type PolicySession = ReturnType<typeof createPolicySession>;

/** One user's acceptance of one version of the terms, as a reader of the terms follows it. */
export function createPolicySession(options: PolicySessionOptions) {
  const { getState, subscribe, change } = createState<PolicyState>({
    busy: true,
    accepted: false,
    workflowMetrics: false,
    pilotFeedback: false,
    problem: null,
    saved: false,
  });
  let running = false;

  /** Runs one action at a time. An action that comes while another runs is dropped. */
  async function run(action: PolicyAction, language: Locale, allowCached = false): Promise<void> {
    if (running) return;
    running = true;
    change({ busy: true, problem: null, saved: false });
    const settled = settle(action, language, allowCached);
    if (allowCached && action === "read") void goOnBefore(settled).catch(ignore);
    change(await settled);
    running = false;
    change({ busy: false });
  }

  /**
   * Lets a user who accepted earlier go on without waiting until a silent network is given up. A late answer still
   * counts.
   */
  async function goOnBefore(settled: Promise<unknown>): Promise<void> {
    let isSettled = false;
    void settled.finally(() => (isSettled = true));
    await options.patience();
    if (!isSettled && (await options.readCached()) && !isSettled) change({ accepted: true });
  }

  async function settle(
    action: PolicyAction,
    language: Locale,
    allowCached: boolean,
  ): Promise<Partial<PolicyState>> {
    let status: PolicyStatus;
    try {
      status = PolicyStatus.parse(await options.request(policyRequest(action, options.version, language)));
    } catch (error) {
      ignore(error);
      const mayGoOn = allowCached && action === "read" && isUnanswered(error);
      const accepted = mayGoOn && (await options.readCached().catch(fallBackTo(false)));
      return { accepted, problem: accepted ? null : "error" };
    }
    if (status.version !== options.version) {
      await remember(false);
      return { accepted: false, problem: "changed" };
    }
    const accepted = Boolean(status.acceptedAt);
    await remember(accepted);
    const { workflowMetrics, pilotFeedback } = status;
    return { accepted, workflowMetrics, pilotFeedback, saved: action !== "read" };
  }

  /** Remembers the acceptance on the phone. A failure is ignored, since this only helps on days without a network. */
  const remember = (accepted: boolean) => options.remember(accepted).catch(ignore);

  return { getState, subscribe, run };
}
