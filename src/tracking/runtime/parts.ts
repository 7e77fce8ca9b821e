import { type SharedDeps } from "../base/contracts";
import { type Authority } from "./authority";
import { type Duties } from "./duty/create";
import { type Recording } from "./recording/create";
import { type Safety } from "./safety/create";
import { type Trips } from "./trip/create";
import { type Upload } from "./upload/create";

/** All parts of the tracking, for code that may use every one of them. */
export interface Parts {
  deps: SharedDeps;
  authority: Authority;
  safety: Safety;
  recording: Recording;
  upload: Upload;
  duties: Duties;
  trips: Trips;
}
