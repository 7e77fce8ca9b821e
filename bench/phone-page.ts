import { type Page } from "playwright-core";

/** How much slower than this machine the phone is. */
export const SLOWER = 4;

const GIVEN_UP_MS = 20_000;

/** In the page: the button in sight with that text, if it can be pressed. */
export const button = (text: string) => `[...document.querySelectorAll("[role=button]:not([aria-disabled])")]
  .find((button) => button.textContent.startsWith(${JSON.stringify(text)}) && button.checkVisibility())`;

/** From a tap until something is there, both given as expressions of the page. */
export async function tapMs(page: Page, tapped: string, shown: string): Promise<number> {
  await page.waitForFunction(tapped);
  return page.evaluate<number>(`(async () => {
    const start = performance.now();
    ${tapped}.click();
    while (!${shown}) {
      if (performance.now() - start > ${GIVEN_UP_MS}) throw new Error(${JSON.stringify(`Nothing came: ${shown}`)});
      await new Promise(requestAnimationFrame);
    }
    return performance.now() - start;
  })()`);
}
