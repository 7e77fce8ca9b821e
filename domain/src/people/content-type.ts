/** A content type without its parameters: "audio/webm" of "Audio/WebM; codecs=opus". */
export const bareContentType = (contentType: string | null | undefined): string =>
  (contentType ?? "").split(";", 1)[0]!.trim().toLowerCase();
