import { useWindowDimensions } from "react-native";

/**
 * How many lines a short text in a list may take. Two keep the list calm, but nothing is cut for those who need larger
 * letters.
 */
export function useTwoLines(): number | undefined {
  return useWindowDimensions().fontScale > 1 ? undefined : 2;
}
