import { Directory, File, Paths } from "expo-file-system";
import { Image, type ImageRef } from "expo-image";
import { ImageManipulator, SaveFormat } from "expo-image-manipulator";
import { launchCameraAsync } from "expo-image-picker";
import { type Permission, PermissionsAndroid, Platform } from "react-native";
import { ignore } from "../async/ignore";

/** A new width or height, the other side following. */
export type Resize = { width: number } | { height: number };

/** A picture in memory. */
export interface Picture {
  /** Writes a temporary JPEG and returns its uri; quality from 0 to 1. */
  encode(quality: number): Promise<string>;
  /** Gives the memory back. */
  release(): void;
}

/** A temporary file of the camera, and when it was written; epoch ms. */
export interface TakenPicture {
  id: string;
  uri: string;
  takenAt: number;
}

export interface CameraPort {
  /** Asks the user only if he has not decided yet. */
  requestPermission(): Promise<boolean>;
  /**
   * Takes one picture and returns its temporary file; null when the camera was closed without one. Until `forgetForm`
   * the form waits for the picture, which it knows by its id.
   */
  takePicture(id: string, form: string): Promise<string | null>;
  /** The picture that this form still waits for, since Android may have ended the app to make room for the camera. */
  leftPicture(form: string): Promise<TakenPicture | null>;
  /** For when no form waits for a picture any more. */
  forgetForm(): void;
  /** Deletes the copies of pictures that lie around; "awaited" spares the one that `leftPicture` would give. */
  forgetPictures(keep: "awaited" | "none"): Promise<void>;
  /** Decodes a picture, as near to `maxSide` as the phone can, and resizes it where `resize` says so. */
  load(
    uri: string,
    maxSide: number,
    resize: (width: number, height: number) => Resize | null,
  ): Promise<Picture>;
}

const { CAMERA, WRITE_EXTERNAL_STORAGE } = PermissionsAndroid.PERMISSIONS;

/** The file that names the picture being taken and the form that waits for it; it outlives the app. */
const openNote = () => new File(Paths.cache, "open-camera.txt");

export const camera: CameraPort = {
  requestPermission: async () => (await isAllowed(CAMERA)) && (await mayStorePictures()),
  takePicture: async (id, form) => {
    writeNote(`${id} ${form}`);
    let uri: string | null = null;
    try {
      const { assets } = await launchCameraAsync({ mediaTypes: "images", quality: 1 });
      uri = assets?.[0]?.uri ?? null;
      return uri;
    } finally {
      if (uri === null) writeNote(null);
    }
  },
  leftPicture: async (form) => {
    const note = openNote();
    if (!note.exists) return null;
    const [id = "", ...words] = (await note.text()).split(" ");
    if (words.join(" ") !== form) return null;
    const openedAt = note.modificationTime ?? 0;
    const writtenAt = ({ modificationTime }: File) => modificationTime ?? 0;
    const left = cached(PICKER_FOLDER).filter((file) => file.size > 0 && writtenAt(file) >= openedAt);
    // The first file is the camera's own; the library's copy, which comes later, may have been cut short.
    const [first] = left.sort((a, b) => writtenAt(a) - writtenAt(b));
    // A picture is handed out three times at most, since one that ends the app each time would keep the driver out of
    // the form for good.
    if (!first || first.name.startsWith(GIVEN_PREFIX.repeat(3))) return null;
    const takenAt = writtenAt(first);
    first.rename(GIVEN_PREFIX + first.name);
    return { id, uri: first.uri, takenAt };
  },
  forgetForm: () => writeNote(null),
  forgetPictures: async (keep) => {
    const note = openNote();
    const openedAt = keep === "awaited" && note.exists ? (note.modificationTime ?? 0) : Infinity;
    if (keep === "none") writeNote(null);
    const taken = cached(PICKER_FOLDER).filter(({ modificationTime }) => (modificationTime ?? 0) < openedAt);
    for (const file of [...taken, ...cached(MANIPULATOR_FOLDER)]) file.delete();
    // The image library is woken only if it has kept copies, since every start of the app would wait for that.
    if (cached(IMAGE_CACHE_FOLDER).some(({ name }) => !name.startsWith("journal")))
      await Image.clearDiskCache();
  },
  load: async (uri, maxSide, resize) => {
    // The picture is loaded at this size, since the manipulator alone would decode all of it, which can take more
    // memory than a cheap phone has.
    const loaded = await Image.loadAsync(uri, { maxWidth: maxSide, maxHeight: maxSide });
    try {
      const size = resize(Math.round(loaded.width * loaded.scale), Math.round(loaded.height * loaded.scale));
      const image = await render(loaded, size);
      return {
        encode: async (compress) => {
          const { uri } = await image.saveAsync({ compress, format: SaveFormat.JPEG });
          if (await isWhole(uri)) return uri;
          new File(uri).delete();
          throw new Error("No space left on device");
        },
        release: () => image.release(),
      };
    } finally {
      loaded.release();
    }
  },
};

/**
 * Resizes a picture. The manipulator's context is released at once, since it would keep the result in memory as well.
 */
async function render(loaded: ImageRef, size: Resize | null) {
  const change = ImageManipulator.manipulate(loaded);
  try {
    if (size) change.resize(size);
    return await change.renderAsync();
  } finally {
    change.release();
  }
}

/** On a full disk the library writes a part of the picture and says nothing. A JPEG ends with these two bytes. */
async function isWhole(uri: string): Promise<boolean> {
  const bytes = await new File(uri).bytes();
  return bytes.at(-2) === 0xff && bytes.at(-1) === 0xd9;
}

/**
 * Asks only if the permission is missing. The camera library's own request isn't used: once the app was swiped away
 * with the question open, all later ones would wait for its answer.
 */
async function isAllowed(permission: Permission): Promise<boolean> {
  return (await PermissionsAndroid.request(permission)) === PermissionsAndroid.RESULTS.GRANTED;
}

/** Before Android 10 the library opens the camera only for an app that may write to the phone's storage. */
async function mayStorePictures(): Promise<boolean> {
  return Number(Platform.Version) >= 29 || isAllowed(WRITE_EXTERNAL_STORAGE);
}

function writeNote(text: string | null): void {
  try {
    const note = openNote();
    if (text !== null) note.write(text);
    else if (note.exists) note.delete();
  } catch (error) {
    // The picture matters more than the note, so it is taken all the same.
    ignore(error);
  }
}

/**
 * The cache folder to which the camera writes. The library deletes its files there unless the app ends, and then its
 * own `getPendingResultAsync` doesn't know of the picture either.
 */
const PICKER_FOLDER = "ImagePicker";
/** Put before a picture's file name each time that a form is given the picture. */
const GIVEN_PREFIX = "given-";
/** The cache folder to which `encode` writes. */
const MANIPULATOR_FOLDER = "ImageManipulator";
/** The cache folder in which the image library keeps copies, and a journal even without any. */
const IMAGE_CACHE_FOLDER = "image_manager_disk_cache";

function cached(name: string): File[] {
  const folder = new Directory(Paths.cache, name);
  return folder.exists ? folder.list().filter((entry) => entry instanceof File) : [];
}
