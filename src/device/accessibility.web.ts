import { type Accessibility } from "./accessibility";

/** A browser tells nobody whether a screen reader runs; it reads what appears in a live region. */
export const accessibility: Accessibility = {
  recommendedTimeoutMs: async (ms) => ms,
  isScreenReaderOn: async () => false,
  announce: (text) => {
    if (!text) return;
    const region = liveRegion();
    region.textContent = text;
    // Empties the region once the text has been read, since the reader could otherwise find and read the text again.
    setTimeout(() => {
      if (region.textContent === text) region.textContent = "";
    }, READ_MS);
  },
  focusOn: (view) => {
    const element = view as unknown as HTMLElement | null;
    if (!element) return;
    if (!element.hasAttribute("tabindex")) element.setAttribute("tabindex", "-1");
    element.focus();
  },
};

const READ_MS = 5_000;
const REGION_ID = "announcements";

function liveRegion(): HTMLElement {
  const existing = document.getElementById(REGION_ID);
  if (existing) return existing;
  const region = document.createElement("div");
  region.id = REGION_ID;
  region.setAttribute("aria-live", "polite");
  region.style.cssText = "position:absolute;width:1px;height:1px;overflow:hidden;clip-path:inset(50%)";
  return document.body.appendChild(region);
}
