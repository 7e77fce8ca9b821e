import { minTouchTarget, spacing } from "../theme/tokens";

/** What gives the page more room, such as a keyboard that closes, is no line. */
const LINE_MAX = 2 * minTouchTarget;
/** What is left of the space above a card without the shadow of the card before. */
const ABOVE_CARD = spacing.md - spacing.xs;

/** An element, of React Native or of the browser. */
export interface Placed {
  isConnected: boolean;
  parentElement: Placed | null;
  getBoundingClientRect(): { top: number; bottom: number };
}

/**
 * What is new on a page: a warning must not leave sight, and what a tap opened must come into it. So must a danger
 * above the step at which the page begins, unless the reader has gone on from there.
 */
export type News = "warning" | "danger" | "opened";

interface Marked {
  element: Placed;
  kind: News;
}

interface PageParts {
  /** The part of the page that is in sight. */
  view: Placed;
  content: Placed;
  scrollTo(y: number): void;
}

export type SteadyPage = ReturnType<typeof createSteadyPage>;

function heightOf(element: Placed): number {
  const { top, bottom } = element.getBoundingClientRect();
  return bottom - top;
}

/**
 * Scrolls a page so that what was touched last stays where it is while things above it come and go. `makeRoom`
 * gives it so much more space below its content.
 */
export function createSteadyPage(makeRoom: (height: number) => void) {
  let page: PageParts | null = null;
  let offset = 0;
  let viewHeight = 0;
  /** Where the page was told to scroll, until it is there. */
  let wanted: number | null = null;
  /** The touched element and those around it, the innermost first: a tap may remove what it hit. */
  let touched: { element: Placed; top: number }[] = [];
  let atStep = false;
  let news: Marked[] = [];
  /** The warnings and dangers that are on the page. */
  const notices = new Set<Marked>();

  function topIn(frame: Placed, element: Placed): number {
    return element.getBoundingClientRect().top - frame.getBoundingClientRect().top;
  }

  /** Measures the touched row once more, and scrolls by the difference. */
  function settle(): void {
    const arrived = news;
    news = [];
    touched = touched.filter(({ element }) => element.isConnected);
    const [row] = touched;
    if (!page || !row) return;
    const { content, view } = page;
    const height = heightOf(view);
    const before = row.top;
    for (const one of touched) one.top = topIn(content, one.element);

    let next = offset;
    // Above a row that is further down, something in sight may be what the reader is looking at.
    if (before < offset + height) next += row.top - before;
    for (const { element, kind } of arrived) {
      const start = topIn(content, element);
      if (kind === "opened") {
        const size = heightOf(element);
        // What was tapped leaves sight only for all that it opened.
        const furthest = size <= height ? start : row.top - minTouchTarget;
        next = Math.max(next, Math.min(start + size + spacing.md - height, furthest));
      } else if (start >= offset || (kind === "danger" && atStep)) next = Math.min(next, start);
    }
    next = Math.max(0, next);
    if (Math.abs(next - offset) < 1) return;
    offset = next;
    wanted = next;
    page.scrollTo(next);
  }

  /**
   * Where a step begins: at the card with what is needed of it, or at a warning above the card. Lower if that brings all
   * that is needed into sight, but never past a danger.
   */
  function startOf({ view, content }: PageParts, needed: Placed): number {
    const start = topIn(content, needed);
    let first = touched.at(-1)?.top ?? start;
    let lowest = start;
    for (const { element, kind } of notices) {
      const top = topIn(content, element);
      if (top >= start) continue;
      first = Math.min(first, top);
      if (kind === "danger") lowest = Math.min(lowest, top);
    }
    const whole = start + heightOf(needed) + spacing.sm - heightOf(view);
    return Math.max(0, first - ABOVE_CARD, Math.min(whole, lowest - spacing.sm));
  }

  /** When a line below the view goes, a page at its end would slide down by as much. */
  function keepEnd({ view, content }: PageParts): void {
    if (offset === 0) return makeRoom(0);
    const height = heightOf(view);
    const grown = height - viewHeight;
    viewHeight = height;
    if (grown <= 0 || grown > LINE_MAX) return;
    const room = Math.max(0, offset + height - heightOf(content));
    if (room > 0) wanted = offset;
    makeRoom(room);
  }

  function touch(target: Placed): void {
    touched = [];
    wanted = null;
    atStep = false;
    if (!page) return;
    offset = -topIn(page.view, page.content);
    viewHeight = heightOf(page.view);
    for (let element: Placed | null = target; element && element !== page.content;) {
      touched.push({ element, top: topIn(page.content, element) });
      element = element.parentElement;
    }
  }

  /** Lets go of what was touched: what comes next may move it. */
  function release(): void {
    touched = [];
    wanted = null;
  }

  return {
    settle,
    touch,

    hold(parts: PageParts): void {
      page = parts;
      keepEnd(parts);
    },

    /** Scrolls to where a step begins, and keeps what is needed of it there as if it had been touched. */
    begin(needed: Placed): void {
      touch(needed);
      atStep = true;
      if (!page) return;
      offset = startOf(page, needed);
      wanted = offset;
      page.scrollTo(offset);
    },

    scrollToTop(): void {
      release();
      page?.scrollTo(0);
    },

    isTouched: () => touched.length > 0 && !atStep,
    isAtStep: () => touched.length > 0 && atStep,

    release,

    scrolled(y: number): void {
      offset = y;
      if (wanted !== null && Math.abs(wanted - y) < 1) wanted = null;
    },

    /** Android scrolls before it lays out, and then no further than the page was long. */
    resized(): void {
      settle();
      if (wanted !== null) page?.scrollTo(wanted);
    },

    /** Tells of something on the page, which is news unless the reader knew it before. Returns how to forget it. */
    add(element: Placed, kind: News, isNews = true): () => void {
      const marked = { element, kind };
      if (isNews) news.push(marked);
      if (kind !== "opened") notices.add(marked);
      return () => void notices.delete(marked);
    },
  };
}
