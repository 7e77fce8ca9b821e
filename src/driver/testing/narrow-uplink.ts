import { faults } from "../../../standin/misbehaviour";
import { type Field } from "./field";
import { isUpload } from "./open-day";

const UPLOAD_MS = 40_000;

/** While a photo is on its way, no other request finds a connection. Returns a function that ends this. */
export function narrowUplink({ platform, clock }: Pick<Field, "platform" | "clock">): () => void {
  let freeAt = 0;
  const takesAll = (request: Request) => {
    if (isUpload(request)) freeAt = clock.elapsed() + UPLOAD_MS;
    return isUpload(request);
  };
  const ends = [
    platform.misbehave(faults.slow(UPLOAD_MS), { when: takesAll }),
    platform.misbehave(faults.silent, { when: () => clock.elapsed() < freeAt }),
  ];
  return () => ends.forEach((end) => end());
}
