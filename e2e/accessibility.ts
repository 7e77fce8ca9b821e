import axe from "axe-core";
import { type Page } from "playwright-core";

/** What is wrong for those who can't see, tap or read as others do; each fault with the elements that have it. */
export async function accessibilityFaults(page: Page): Promise<string[]> {
  await page.evaluate(axe.source);
  // Waits for all animations, since an element that is still fading in has neither its colours nor its role.
  await page.waitForFunction(
    `document.getAnimations().every(({ effect }) => effect.getTiming().iterations === Infinity)`,
  );
  const rules = ["wcag2a", "wcag2aa", "wcag21a", "wcag21aa", "wcag22aa"];
  const named = { "aria-dialog-name": { enabled: true } };
  const options = JSON.stringify({ runOnly: rules, rules: named });
  const { violations } = (await page.evaluate(`axe.run(${options})`)) as axe.AxeResults;
  return violations.map(({ id, nodes }) => [id, ...nodes.map(({ html }) => html)].join("\n  "));
}
