import { Image } from "expo-image";
import { ImageManipulator, SaveFormat } from "expo-image-manipulator";
import { launchCameraAsync, requestCameraPermissionsAsync } from "expo-image-picker";
import { PermissionsAndroid, Platform } from "react-native";

/** A new width or height, the other side following. */
export type Resize = { width: number } | { height: number };

/** A picture in memory. */
export interface Picture {
  /** Writes a temporary JPEG and gives its uri; quality from 0 to 1. */
  encode(quality: number): Promise<string>;
  /** Gives the memory back. */
  release(): void;
}

export interface CameraPort {
  /** Asks the user only if he has not decided yet. */
  requestPermission(): Promise<boolean>;
  /** One picture, as a temporary file; null when the camera was closed without one. */
  takePicture(): Promise<string | null>;
  /** Decodes a picture, as near to `maxSide` as the phone can, and resizes it where `resize` says so. */
  load(
    uri: string,
    maxSide: number,
    resize: (width: number, height: number) => Resize | null,
  ): Promise<Picture>;
}

export const camera: CameraPort = {
  requestPermission: async () =>
    (await requestCameraPermissionsAsync()).granted && (await mayStorePictures()),
  takePicture: async () => {
    const { assets } = await launchCameraAsync({ mediaTypes: "images", quality: 1 });
    return assets?.[0]?.uri ?? null;
  },
  load: async (uri, maxSide, resize) => {
    // The manipulator alone would decode all of it, which can take more memory than a cheap phone has.
    const loaded = await Image.loadAsync(uri, { maxWidth: maxSide, maxHeight: maxSide });
    try {
      const change = ImageManipulator.manipulate(loaded);
      const size = resize(Math.round(loaded.width * loaded.scale), Math.round(loaded.height * loaded.scale));
      if (size) change.resize(size);
      const image = await change.renderAsync();
      return {
        encode: async (compress) => (await image.saveAsync({ compress, format: SaveFormat.JPEG })).uri,
        release: () => image.release(),
      };
    } finally {
      loaded.release();
    }
  },
};

/** Before Android 10 the library opens the camera only for an app that may write to the phone's storage. */
async function mayStorePictures(): Promise<boolean> {
  if (Number(Platform.Version) >= 29) return true;
  const answer = await PermissionsAndroid.request(PermissionsAndroid.PERMISSIONS.WRITE_EXTERNAL_STORAGE);
  return answer === PermissionsAndroid.RESULTS.GRANTED;
}
