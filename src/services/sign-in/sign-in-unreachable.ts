/** The sign-in service gave no usable answer; whether the session still stands is open. */
export class SignInUnreachableError extends Error {
  override readonly name = "SignInUnreachableError";

  constructor(message = "The sign-in service cannot be reached") {
    super(message);
  }
}
