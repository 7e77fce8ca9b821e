import { fallBackTo } from "../../../async/ignore";
import { type TakenPicture } from "../../../device/camera";
import { isDiskFull } from "../../../device/disk-full";
import { type Phone } from "../../../device/phone";
import { type PhotoFiles } from "../../../driver/photo-files";
import {
  PHOTO_MAX_SIDE,
  PHOTO_QUALITIES,
  photoFileName,
  photoWithinLimit,
  resizeTarget,
  type Shot,
} from "../../../driver/photos";

export type Capture =
  | { kind: "shot"; shot: Shot }
  /** "full": the phone has no room for the photo. */
  | { kind: "denied" | "cancelled" | "failed" | "full" };

/** Takes proof photos and stores them small enough for the server. Never fails: it says what happened. */
export function createPhotographer(phone: Pick<Phone, "camera" | "clock">, photoFiles: PhotoFiles) {
  const { camera, clock } = phone;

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

  async function keep({ uri, takenAt }: TakenPicture, newId: () => string): Promise<Capture> {
    try {
      const clientId = newId();
      const stored = await storeSmall(uri, clientId);
      if (!stored) return { kind: "failed" };
      return { kind: "shot", shot: { clientId, capturedAt: new Date(takenAt).toISOString(), ...stored } };
    } catch (error) {
      return failure(error);
    } finally {
      await photoFiles.removeTemporary(uri);
    }
  }

  return {
    keep,

    takePhoto: async (newId: () => string, form?: string): Promise<Capture> => {
      try {
        if (!(await camera.requestPermission())) return { kind: "denied" };
        const uri = await camera.takePicture(form);
        return uri === null ? { kind: "cancelled" } : await keep({ uri, takenAt: clock.now() }, newId);
      } catch (error) {
        return failure(error);
      }
    },

    /** What a form was waiting for when Android ended the app, to be kept now. */
    leftPicture: (form: string): Promise<TakenPicture | null> =>
      camera.leftPicture(form).catch(fallBackTo(null)),
  };
}

const failure = (error: unknown): Capture => ({ kind: isDiskFull(error) ? "full" : "failed" });
