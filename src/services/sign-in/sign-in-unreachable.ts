/** The sign-in service gave no usable answer, so nobody knows whether the sign-in is still valid. */
export class SignInUnreachableError extends Error {
  override readonly name = "SignInUnreachableError";

  constructor(message = "The sign-in service cannot be reached") {
    super(message);
  }
}
