/** The sign-in service gave no usable answer; whether the session still stands is open. */
export class SignInUnreachableError extends Error {
  override readonly name = "SignInUnreachableError";
}
