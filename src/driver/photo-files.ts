import { fallBackTo, ignore } from "../async/ignore";
import { withTimeLimit } from "../async/time-limit";
import { type StoredFile } from "../device/files";
import { type Phone } from "../device/phone";
import { photoFileName, photoName } from "./photos";

const PHOTO_FOLDER = "driver";
const UPLOAD_LIMIT_MS = 90_000;
/** A younger file may belong to a form that has not been saved yet. */
const ORPHAN_AGE_MS = 3_600_000;

export type PhotoFiles = ReturnType<typeof createPhotoFiles>;

/** The driver's photos on this phone. Each is found by its name where the folder lies now, whatever address was stored. */
export function createPhotoFiles({ files, clock }: Pick<Phone, "files" | "clock">) {
  const locate = async (uri: string): Promise<string | null> => {
    const name = photoName(uri);
    return name === null ? null : files.uri(PHOTO_FOLDER, name);
  };

  const photoFiles = {
    /** Bytes, or null when there is no such photo. */
    async size(uri: string): Promise<number | null> {
      const file = await locate(uri);
      return file === null ? null : files.size(file);
    },

    /** Uploads the photo to an address and returns the HTTP status. */
    async upload(address: string, uri: string, contentType: string): Promise<number> {
      const file = await locate(uri);
      if (file === null) throw new Error("The photo has no file name");
      return withTimeLimit(clock, UPLOAD_LIMIT_MS, (signal) => files.put(address, file, contentType, signal));
    },

    async remove(uri: string): Promise<void> {
      const file = await locate(uri);
      if (file !== null) await files.remove(file);
    },

    /** Moves what the camera has left into the folder. */
    async storePhoto(temporaryUri: string, clientId: string): Promise<{ uri: string; bytes: number }> {
      const uri = await files.uri(PHOTO_FOLDER, photoFileName(clientId));
      await files.move(temporaryUri, uri);
      return { uri, bytes: (await files.size(uri)) ?? 0 };
    },

    async removeTemporary(uri: string): Promise<void> {
      await files.remove(uri).catch(ignore);
    },

    /** The present uri of a photo, since the folder may have moved. */
    async currentPhotoUri(uri: string): Promise<string> {
      return (await locate(uri).catch(fallBackTo(null))) ?? uri;
    },

    /** The address under which an image view can show a photo. */
    preview: async (uri: string): Promise<string> => files.preview(await photoFiles.currentPhotoUri(uri)),

    /** Deletes the photos that nobody needs any more, and returns how many there were. */
    async sweepPhotoFiles(keptIds: Iterable<string>, now: number): Promise<number> {
      const kept = new Set([...keptIds].map(photoFileName));
      const orphans = orphanFiles(await files.list(PHOTO_FOLDER), kept, now);
      for (const uri of orphans) await photoFiles.remove(uri).catch(ignore);
      return orphans.length;
    },
  };
  return photoFiles;
}

export function orphanFiles(
  entries: readonly StoredFile[],
  keptNames: ReadonlySet<string>,
  now: number,
  age = ORPHAN_AGE_MS,
): string[] {
  const isOld = ({ modifiedAt }: StoredFile) => modifiedAt === null || now - modifiedAt > age;
  return entries.filter((entry) => !keptNames.has(entry.name) && isOld(entry)).map(({ uri }) => uri);
}
