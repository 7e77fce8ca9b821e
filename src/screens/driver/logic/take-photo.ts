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

export type Capture = { kind: "shot"; shot: Shot } | { kind: "denied" | "cancelled" | "failed" };

/** Takes one proof photo and stores it small enough for the server. Never fails: it says what happened. */
export function createTakePhoto(phone: Pick<Phone, "camera" | "clock">, photoFiles: PhotoFiles) {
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

  return async (newId: () => string): Promise<Capture> => {
    let taken: string | null = null;
    try {
      if (!(await camera.requestPermission())) return { kind: "denied" };
      taken = await camera.takePicture();
      if (taken === null) return { kind: "cancelled" };
      const capturedAt = new Date(clock.now()).toISOString();
      const clientId = newId();
      const stored = await storeSmall(taken, clientId);
      return stored ? { kind: "shot", shot: { clientId, capturedAt, ...stored } } : { kind: "failed" };
    } catch {
      return { kind: "failed" };
    } finally {
      if (taken !== null) await photoFiles.removeTemporary(taken);
    }
  };
}
