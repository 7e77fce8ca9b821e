import { singleSpaced } from "../../foundation/text.ts";

/** A piece of Markdown as plain text on one line. */
export function plainText(markdown: string): string {
  let text = replaceTargets(markdown, "![", () => "");
  text = replaceTargets(text, "[", (inner) => inner);
  text = text
    // "<SAR 50 or >SAR 200" holds no tag.
    .replace(/<[\p{L}/!][^<>]*(?<!\s)>/gu, " ")
    .replace(/`([^`]*)`/g, "$1")
    .replace(/\*\*(.+?)\*\*/g, "$1")
    .replace(/__(.+?)__/g, "$1")
    .replace(/(^|[\s(])[*_]([^*_\s][^*_]*)[*_](?=[\s).,،:;!?؟۔]|$)/g, "$1$2")
    .replace(/~~(.+?)~~/g, "$1");
  return singleSpaced(text);
}

/**
 * Replaces what is written as `[text](target)`, behind the opening mark that is asked for. Goes from one "]" to the
 * next, since an expression for it takes minutes on a long run of "[".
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
