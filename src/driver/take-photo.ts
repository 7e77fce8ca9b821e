import { fallBackTo } from "../async/ignore";
import { type TakenPicture } from "../device/camera";
import { isDiskFull } from "../device/disk-full";
import { type Phone } from "../device/phone";
import { type PhotoFiles } from "./photo-files";
import {
  PHOTO_MAX_SIDE,
  PHOTO_QUALITIES,
  photoFileName,
  photoWithinLimit,
  resizeTarget,
  type Shot,
} from "./photos";

export type Capture =
  | { kind: "shot"; shot: Shot }
  /** "full": the phone has no room for the photo. */
  | { kind: "denied" | "cancelled" | "failed" | "full" };

/** Who a photo is for. `form` names it among all others, also after the app has ended. */
export interface Recipient {
  form: string;
  /** Ends when the phone has stored that the photo belongs to the form. */
  keep(shot: Shot): Promise<unknown>;
}

interface Job {
  picture: TakenPicture;
  recipient: Recipient;
}

/** Takes proof photos and stores them small enough for the server. Never fails: it says what happened. */
export function createPhotographer(phone: Pick<Phone, "camera" | "clock">, photoFiles: PhotoFiles) {
  const { camera, clock } = phone;
  /** One at a time: the phone remembers one form that waits for its picture. */
  let storing: (Job & { outcome: Promise<Capture> }) | null = null;

  async function storeSmall(taken: string, clientId: string): Promise<{ uri: string; bytes: number } | null> {
    const picture = await camera.load(taken, PHOTO_MAX_SIDE, resizeTarget);
    try {
      for (const quality of PHOTO_QUALITIES) {
        const stored = await moveIn(await picture.encode(quality), clientId);
        if (photoWithinLimit(stored.bytes)) return stored;
        await photoFiles.remove(stored.uri);
      }
      return null;
    } finally {
      picture.release();
    }
  }

  async function moveIn(encoded: string, clientId: string) {
    try {
      return await photoFiles.storePhoto(encoded, clientId);
    } catch (error) {
      await photoFiles.removeTemporary(encoded);
      await photoFiles.remove(photoFileName(clientId));
      throw error;
    }
  }

  /** Stores a picture for whoever asks for it last, since a form may be closed and opened again meanwhile. */
  function keep(picture: TakenPicture, recipient: Recipient): Promise<Capture> {
    if (storing?.picture.uri === picture.uri) {
      storing.recipient = recipient;
      return storing.outcome;
    }
    const job = { picture, recipient };
    const outcome = store(job).finally(() => (storing = null));
    storing = Object.assign(job, { outcome });
    return outcome;
  }

  async function store(job: Job): Promise<Capture> {
    const { id: clientId, uri, takenAt } = job.picture;
    try {
      const stored = await storeSmall(uri, clientId);
      if (!stored) return { kind: "failed" };
      const shot = { clientId, capturedAt: new Date(takenAt).toISOString(), ...stored };
      await job.recipient.keep(shot);
      return { kind: "shot", shot };
    } catch (error) {
      return failure(error);
    } finally {
      camera.forgetForm();
      await photoFiles.removeTemporary(uri);
    }
  }

  return {
    keep,

    takePhoto: async (newId: () => string, recipient: Recipient): Promise<Capture> => {
      try {
        await storing?.outcome;
        if (!(await camera.requestPermission())) return { kind: "denied" };
        const id = newId();
        const uri = await camera.takePicture(id, recipient.form);
        return uri === null
          ? { kind: "cancelled" }
          : await keep({ id, uri, takenAt: clock.now() }, recipient);
      } catch (error) {
        return failure(error);
      }
    },

    /** What was photographed for a form and has not reached it, to be kept now. */
    leftPicture: async (form: string): Promise<TakenPicture | null> =>
      storing?.recipient.form === form ? storing.picture : camera.leftPicture(form).catch(fallBackTo(null)),
  };
}

const failure = (error: unknown): Capture => ({ kind: isDiskFull(error) ? "full" : "failed" });
