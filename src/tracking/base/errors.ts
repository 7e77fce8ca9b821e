/** The server confirmed another notice choice than the one that was sent. */
export class NoticeAckMismatch extends Error {
  override readonly name = "NoticeAckMismatch";

  constructor() {
    super("Notice acknowledgement identity mismatch");
  }
}
