import { useWindowDimensions } from "react-native";

/** Keeps a list of short texts calm, but cuts nothing for those who need larger letters. */
export function useTwoLines(): number | undefined {
  return useWindowDimensions().fontScale > 1 ? undefined : 2;
}
