import { type ComponentRef } from "react";
import { AccessibilityInfo, type View } from "react-native";
import { ignore } from "../async/ignore";

export interface Accessibility {
  /** How long this user needs content to stay that would otherwise last `ms`. */
  recommendedTimeoutMs(ms: number): Promise<number>;
  isScreenReaderOn(): Promise<boolean>;
  /** Has the screen reader say a text; nobody relies on it being heard. */
  announce(text: string): void;
  /** Moves the screen reader to a view. */
  focusOn(view: ComponentRef<typeof View> | null): void;
}

export const accessibility: Accessibility = {
  recommendedTimeoutMs: (ms) => AccessibilityInfo.getRecommendedTimeoutMillis(ms),
  isScreenReaderOn: () => AccessibilityInfo.isScreenReaderEnabled(),
  announce: (text) => {
    if (text) attempt(() => AccessibilityInfo.announceForAccessibility(text));
  },
  focusOn: (view) => {
    if (view) attempt(() => AccessibilityInfo.sendAccessibilityEvent(view, "focus"));
  },
};

function attempt(action: () => void): void {
  try {
    action();
  } catch (error) {
    // The driver's work goes on without the screen reader.
    ignore(error);
  }
}
