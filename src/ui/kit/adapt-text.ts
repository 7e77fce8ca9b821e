import { Children, type ReactNode, useCallback } from "react";
import { driverDisplayText } from "../../i18n/display";
import { useI18n } from "../theme/i18n";

/**
 * Returns a function that gives a text ASCII digits, and keeps its numbers in order where the screen reads from right
 * to left.
 */
export function useAdaptText() {
  const { isRTL } = useI18n();
  return useCallback((text: string) => driverDisplayText(text, isRTL), [isRTL]);
}

/**
 * Adapts the texts directly inside an element in the same way. Neighbouring texts count as one, so that 3/12 stays
 * whole.
 */
export function useAdaptedChildren(children: ReactNode): ReactNode {
  const adapt = useAdaptText();
  const parts: ReactNode[] = [];
  for (const child of Children.toArray(children)) {
    const last = parts.at(-1);
    if (!isText(child)) parts.push(child);
    else if (isText(last)) parts[parts.length - 1] = `${last}${child}`;
    else parts.push(child);
  }
  return parts.map((part) => (isText(part) ? adapt(String(part)) : part));
}

function isText(child: ReactNode): child is string | number {
  return typeof child === "string" || typeof child === "number";
}
