import { minTouchTarget, spacing } from "../theme/tokens";

/**
 * The greatest height of a line below the page. When the page's view grows by more, something else has closed, such as
 * the keyboard.
 */
const LINE_MAX = 2 * minTouchTarget;
/**
 * How much of the space above a card is in sight when the page begins at that card: all but the shadow of the card
 * before.
 */
const ABOVE_CARD = spacing.md - spacing.xs;

/** An element, of React Native or of the browser. */
export interface Placed {
  isConnected: boolean;
  parentElement: Placed | null;
  getBoundingClientRect(): { top: number; bottom: number };
}

/**
 * What is new on a page. A warning must not leave sight, and content that a tap has opened, or that is used next, must
 * come into sight. So must a danger above the step at which the page begins, unless the reader has gone on from there.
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
 * Scrolls a page so that what was touched last stays where it is while things above it come and go. `makeRoom` sets the
 * height of an empty space below the page's content.
 */
export function createSteadyPage(makeRoom: (height: number) => void) {
  let page: PageParts | null = null;
  let offset = 0;
  let viewHeight = 0;
  /** The offset to which the page was told to scroll; null once the page is there. */
  let scrollTarget: number | null = null;
  /**
   * The touched element and all elements around it, the innermost first, since a tap may remove the element that it
   * hit.
   */
  let touched: { element: Placed; top: number }[] = [];
  /** What the reader needs for the step at which the page begins; null once he has touched the page. */
  let step: Placed | null = null;
  let news: Marked[] = [];
  /** The warnings and dangers that are on the page. */
  const notices = new Set<Marked>();
  /** How many sheets lie over the page. */
  let covers = 0;

  function topIn(frame: Placed, element: Placed): number {
    return element.getBoundingClientRect().top - frame.getBoundingClientRect().top;
  }

  /** Measures the touched row once more, and scrolls by as much as the row has moved. */
  function settle(): void {
    const arrived = news;
    news = [];
    touched = touched.filter(({ element }) => element.isConnected);
    const [row] = touched;
    if (!page || !row) return;
    const needed = step;
    if (needed && arrived.some(({ element, kind }) => kind === "danger" && topIn(needed, element) < 0))
      return begin(needed);
    const { content, view } = page;
    const height = heightOf(view);
    const before = row.top;
    for (const one of touched) one.top = topIn(content, one.element);

    let next = offset;
    // A touched row below the visible part isn't followed, since the reader may be looking at something above it.
    if (before < offset + height) next += row.top - before;
    for (const { element, kind } of arrived) {
      const start = topIn(content, element);
      if (kind === "opened") {
        const size = heightOf(element);
        // The tapped row may leave sight only to bring in all that it opened, or to bring in any of that at all.
        const withRow = row.top - minTouchTarget;
        const furthest = size <= height || start >= withRow + height ? start : withRow;
        const place = Math.min(start + size + spacing.md - height, furthest);
        if (next < place || next > start) next = place;
      } else if (start >= offset) next = Math.min(next, start);
    }
    next = Math.max(0, next);
    if (Math.abs(next - offset) >= 1) scrollTo(next);
  }

  function scrollTo(y: number): void {
    offset = y;
    scrollTarget = y;
    page?.scrollTo(y);
  }

  /**
   * Scrolls to where a step begins: at the card with what the reader needs for the step, or at a warning above that
   * card. The page begins further down if that brings all that he needs into sight, but never past a danger. The
   * topmost danger above the step then stays in place; without one, what he needs does, as if he had touched it.
   */
  function begin(needed: Placed): void {
    touch(needed);
    step = needed;
    if (!page) return;
    const { view, content } = page;
    const start = topIn(content, needed);
    let first = touched.at(-1)?.top ?? start;
    let lowest = start;
    for (const { element, kind } of notices) {
      const top = topIn(content, element);
      if (top < start) first = Math.min(first, top);
      if (kind === "danger" && top < lowest) {
        lowest = top;
        touched.unshift({ element, top });
      }
    }
    const whole = start + heightOf(needed) + spacing.sm - heightOf(view);
    scrollTo(Math.max(0, first - ABOVE_CARD, Math.min(whole, lowest - spacing.sm)));
  }

  /**
   * Makes room below the content when a line below the page disappears, since a page that is scrolled to its end would
   * slide down by the height of that line.
   */
  function keepEnd({ view, content }: PageParts): void {
    if (offset === 0) return makeRoom(0);
    const height = heightOf(view);
    const grown = height - viewHeight;
    viewHeight = height;
    if (grown <= 0 || grown > LINE_MAX) return;
    const room = Math.max(0, offset + height - heightOf(content));
    if (room > 0) scrollTarget = offset;
    makeRoom(room);
  }

  function touch(target: Placed): void {
    touched = [];
    scrollTarget = null;
    step = null;
    if (!page) return;
    offset = -topIn(page.view, page.content);
    viewHeight = heightOf(page.view);
    for (let element: Placed | null = target; element && element !== page.content;) {
      touched.push({ element, top: topIn(page.content, element) });
      element = element.parentElement;
    }
  }

  /** Forgets what was touched, so that new content may move it. */
  function release(): void {
    touched = [];
    step = null;
    scrollTarget = null;
  }

  return {
    settle,
    begin,

    touch(target: Placed): void {
      if (covers === 0) touch(target);
    },

    /**
     * Tells that a sheet lies over the page, since React Native gives the sheet's touches to the page as well. Returns a
     * function that tells that the sheet has closed.
     */
    cover(): () => void {
      covers += 1;
      return () => void (covers -= 1);
    },

    attach(parts: PageParts): void {
      page = parts;
      keepEnd(parts);
    },

    scrollToTop(): void {
      release();
      page?.scrollTo(0);
    },

    isTouched: () => touched.length > 0 && !step,
    isAtStep: () => step !== null,

    release,

    scrolled(y: number): void {
      offset = y;
      if (scrollTarget !== null && Math.abs(scrollTarget - y) < 1) scrollTarget = null;
    },

    /**
     * Scrolls again when the page's size has changed, since Android scrolls before the layout, and then no further than
     * the page was long.
     */
    resized(): void {
      settle();
      if (scrollTarget !== null) page?.scrollTo(scrollTarget);
    },

    /** Adds something new on the page to what is watched. Returns a function that removes it. */
    add(element: Placed, kind: News): () => void {
      const marked = { element, kind };
      news.push(marked);
      if (kind !== "opened") notices.add(marked);
      return () => void notices.delete(marked);
    },
  };
}
