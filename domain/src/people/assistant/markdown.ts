import { singleSpaced } from "../../foundation/text.ts";

/** A piece of Markdown as plain text on one line. */
export function plainText(markdown: string): string {
  let text = replaceTargets(markdown, "![", () => "");
  text = replaceTargets(text, "[", (inner) => inner);
  text = text
    // A tag has no blank before its ">", so "<SAR 50 or >SAR 200" stays.
    .replace(/<[\p{L}/!][^<>]*(?<!\s)>/gu, " ")
    .replace(/`([^`]*)`/g, "$1")
    .replace(/\*\*(.+?)\*\*/g, "$1")
    .replace(/__(.+?)__/g, "$1")
    .replace(/(^|[\s(])[*_]([^*_\s][^*_]*)[*_](?=[\s).,،:;!?؟۔]|$)/g, "$1$2")
    .replace(/~~(.+?)~~/g, "$1");
  return singleSpaced(text);
}

/**
 * Replaces each `[text](target)` by what `shown` makes of its text; with the opening "![" each image. The search goes
 * from one "]" to the next, since a regular expression would take minutes on a long run of "[".
 */
function replaceTargets(text: string, opening: string, shown: (inner: string) => string): string {
  let result = "";
  let done = 0;
  let open = text.indexOf(opening);
  let from = 0;
  while (open !== -1) {
    const close = text.indexOf("]", from);
    if (close === -1) break;
    if (open < from) open = text.indexOf(opening, from);
    from = close + 1;
    if (open === -1 || open > close || text[close + 1] !== "(") continue;
    const inner = text.slice(open + opening.length, close);
    if (opening === "[" && inner === "") continue;
    const end = text.indexOf(")", close);
    if (end === -1) break;
    result += text.slice(done, open) + shown(inner);
    done = end + 1;
    from = done;
  }
  return result + text.slice(done);
}
