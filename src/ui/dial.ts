import { useCallback, useState } from "react";
import { Linking } from "react-native";
import { ignore } from "../async/ignore";
import { useCore } from "./core";

const DIALABLE = /^tel:(911|997|\+?\d{8,15})$/;

/** Opens the phone's dialler with the number of a `tel:` link, and returns whether that worked. */
export async function openDialler(
  url: string,
  platform: string,
  dialOnAndroid: (url: string) => Promise<boolean>,
  openUrl: (url: string) => Promise<unknown>,
): Promise<boolean> {
  if (!DIALABLE.test(url)) return false;
  try {
    if (platform === "android") return await dialOnAndroid(url);
    if (platform !== "ios") return false;
    await openUrl(url);
    return true;
  } catch (error) {
    ignore(error);
    return false;
  }
}

export interface Dialler {
  /** The number to dial by hand, since the dialler did not open for it; else null. */
  failedNumber: string | null;
  dial(url: string): Promise<void>;
  clearFailure(): void;
}

export function useDialler(): Dialler {
  const { sensorRangeModule } = useCore().phone;
  const [failedNumber, setFailedNumber] = useState<string | null>(null);
  const dial = useCallback(
    async (url: string) => {
      const dialOnAndroid = async (link: string) => !!(await sensorRangeModule()?.openDialer?.(link));
      const opened = await openDialler(url, "android", dialOnAndroid, (link) => Linking.openURL(link));
      setFailedNumber(opened ? null : url.replace("tel:", ""));
    },
    [sensorRangeModule],
  );
  const clearFailure = useCallback(() => setFailedNumber(null), []);
  return { failedNumber, dial, clearFailure };
}
