import { TimeLimitError } from "../../async/time-limit";
import { ApiError, NoAnswerError } from "../platform/api-client";
import { SignInUnreachableError } from "./sign-in-unreachable";

/**
 * Whether a failed request has learned nothing of what it asked for: no answer has come in time, or the platform has
 * refused the sign-in.
 */
export function isUnanswered(error: unknown): boolean {
  if (error instanceof ApiError) return error.status === 401;
  return [NoAnswerError, TimeLimitError, SignInUnreachableError].some((kind) => error instanceof kind);
}
