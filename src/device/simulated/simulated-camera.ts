import { type CameraPort, type TakenPicture } from "../camera";
import { type SimulatedFiles } from "./simulated-files";

export interface SimulatedCamera {
  allowed: boolean;
  /** What the driver photographs next; null closes the camera without a picture. */
  subject: { width: number; height: number; bytesAt: (quality: number) => number } | null;
  /** Android ends the app while the camera is open. */
  endsApp: boolean;
  /** Sizes of the pictures that were decoded, as "width x height". */
  readonly decoded: string[];
  /** Pictures whose memory was not given back. */
  readonly held: number;
  port: CameraPort;
}

export function createSimulatedCamera(
  files: Pick<SimulatedFiles, "capture" | "port">,
  now: () => number,
): SimulatedCamera {
  const written = new Set<string>();
  const writeTemporary = (bytes: Uint8Array) => {
    const uri = files.capture(bytes);
    written.add(uri);
    return uri;
  };
  let held = 0;
  let awaited: (TakenPicture & { form: string }) | null = null;
  const simulated: SimulatedCamera = {
    allowed: true,
    subject: { width: 4000, height: 3000, bytesAt: (quality) => Math.round(quality * 500_000) },
    endsApp: false,
    decoded: [],
    get held() {
      return held;
    },
    port: {
      requestPermission: async () => simulated.allowed,
      takePicture: async (id, form) => {
        const uri = simulated.subject && writeTemporary(new Uint8Array(1));
        awaited = uri === null ? null : { id, form, uri, takenAt: now() };
        return simulated.endsApp ? new Promise(() => undefined) : uri;
      },
      leftPicture: async (form) => (awaited?.form === form ? awaited : null),
      forgetForm: () => void (awaited = null),
      forgetPictures: async (keep) => {
        if (keep === "none") awaited = null;
        for (const uri of written) if (uri !== awaited?.uri) await files.port.remove(uri);
      },
      load: async (_uri, _maxSide, resize) => {
        const { subject } = simulated;
        if (!subject) throw new Error("There is no picture");
        const { width, height, bytesAt } = subject;
        const size = resize(width, height) ?? { width };
        const scale = "width" in size ? size.width / width : size.height / height;
        simulated.decoded.push(`${Math.round(width * scale)} x ${Math.round(height * scale)}`);
        held += 1;
        return {
          encode: async (quality) => writeTemporary(new Uint8Array(bytesAt(quality))),
          release: () => void (held -= 1),
        };
      },
    },
  };
  return simulated;
}
