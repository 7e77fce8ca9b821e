import { minTouchTarget, spacing } from "../theme/tokens";

/**
 * How much of the space above a card is in sight when the page begins at that card: all but the shadow of the card
 * before.
 */
const ABOVE_CARD = spacing.md - spacing.xs;

/** The greatest height of messages that go at once. When the view grows by more, a keyboard or a question has gone. */
const MESSAGES_MAX = 3 * minTouchTarget;

/** An element, of React Native or of the browser. */
export interface Placed {
  isConnected: boolean;
  parentElement: Placed | null;
  children: ArrayLike<Placed>;
  getBoundingClientRect(): { top: number; bottom: number };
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

function topIn(frame: Placed, element: Placed): number {
  return element.getBoundingClientRect().top - frame.getBoundingClientRect().top;
}

/**
 * Scrolls a page by three rules, whatever comes and goes on it or takes room from it:
 *
 * - What was touched last stays where it is.
 * - What a tap has opened comes into sight.
 * - A new step begins at its card, and what the reader needs for it stays in sight until he touches the page.
 *
 * `makeRoom` sets the height of an empty space below the page's content.
 */
export function createSteadyPage(makeRoom: (height: number) => void) {
  let page: PageParts | null = null;
  /** Where the page is, or where it was told to scroll. */
  let offset = 0;
  /** Whether the page has come to `offset`. */
  let isThere = true;
  /** The view's height when the page was last measured. */
  let viewHeight = 0;
  /** The height of the empty space below the content. */
  let room = 0;
  /**
   * The touched element and all elements around it, the innermost first, since a tap may remove the element that it
   * hit.
   */
  let touched: { element: Placed; top: number }[] = [];
  /** What the reader needs for the page's step; null once he has touched the page. */
  let step: Placed | null = null;
  /** The least height that the view has had since the step began, so that a message that goes moves nothing. */
  let leastHeight = Infinity;
  let opened: Placed[] = [];
  /** How many sheets lie over the page. */
  let covers = 0;

  /** Scrolls the page to where it belongs after something on it or around it has changed. */
  function settle(): void {
    if (!page || (!step && touched.length === 0)) return;
    const { content, view } = page;
    const height = heightOf(view);
    // In a browser a page below another one has no height, so nothing on it can be measured.
    if (height === 0) return;
    const hasGrownMuch = height - viewHeight > MESSAGES_MAX;
    leastHeight = hasGrownMuch ? height : Math.min(leastHeight, height);
    let next = step?.isConnected ? startOf(step, content, leastHeight) : placeOfTouched(content, height);
    // The page may slide back to its end then, since so much empty space below it would look wrong.
    if (hasGrownMuch) next = Math.max(0, Math.min(next, heightOf(content) - height));
    viewHeight = height;
    opened = [];
    if (Math.abs(next - offset) >= 1) scrollTo(next);
    // Without room, a page at its end would slide down when something below it goes.
    keepRoom(next > 0 ? Math.round(next + height - heightOf(content)) : 0);
  }

  /** Where a step begins: at its card, or further down if that brings all that the reader needs into sight. */
  function startOf(needed: Placed, content: Placed, height: number): number {
    const top = topIn(content, needed);
    let card = needed;
    while (card.parentElement && card.parentElement !== content) card = card.parentElement;
    const whole = Math.min(top + heightOf(needed) + spacing.sm - height, top - spacing.sm);
    const end = heightOf(content) - height;
    return Math.max(0, Math.min(end, Math.max(topIn(content, card) - ABOVE_CARD, whole)));
  }

  /** Measures the touched row once more, and scrolls by as much as the row has moved. */
  function placeOfTouched(content: Placed, height: number): number {
    touched = touched.filter(({ element }) => element.isConnected);
    const [row] = touched;
    if (!row) return offset;
    const before = row.top;
    for (const one of touched) one.top = topIn(content, one.element);

    let next = offset + row.top - before;
    // What has taken room from the page may not cover the row's end if that was in sight.
    const covered = row.top + heightOf(row.element) - next - height;
    if (covered > 0 && covered < viewHeight - height + 1) next += covered;
    for (const element of opened) {
      const start = topIn(content, element);
      const size = heightOf(element);
      // The tapped row may leave sight only to bring in all that it opened, or to bring in any of that at all.
      const withRow = row.top - minTouchTarget;
      const furthest = size <= height || start >= withRow + height ? start : withRow;
      const place = Math.min(start + size + spacing.md - height, furthest);
      if (next < place || next > start) next = place;
    }
    return Math.max(0, next);
  }

  /** Holds what was touched. If that goes, or was no card, the first card in sight is held, or the next one. */
  function hold(target: Placed, content: Placed): void {
    const held: Placed[] = [];
    for (let element: Placed | null = target; element && element !== content;) {
      // React Native measures a text within another one as all zeros.
      if (heightOf(element) > 0) held.push(element);
      element = element.parentElement;
    }
    held.push(...Array.from(content.children).filter((card) => isInSight(card, content)));
    touched = held.map((element) => ({ element, top: topIn(content, element) }));
  }

  function isInSight(element: Placed, content: Placed): boolean {
    const top = topIn(content, element);
    return top < offset + viewHeight && top + heightOf(element) > offset;
  }

  function scrollTo(y: number): void {
    offset = y;
    if (!page) return;
    page.scrollTo(y);
    // Measured, since nothing tells of a page that was there already.
    isThere = Math.abs(topIn(page.view, page.content) + y) < 1;
  }

  function keepRoom(height: number): void {
    // The page must scroll once more when it has grown, since it was too short to stay where it is.
    if (height > room) isThere = false;
    room = Math.max(0, height);
    makeRoom(room);
  }

  /** Forgets what was touched and opened, and the step, so that new content may move them. */
  function release(): void {
    touched = [];
    opened = [];
    step = null;
  }

  return {
    /** Begins a step of the page, for which the reader needs that element. */
    begin(needed: Placed): void {
      release();
      step = needed;
      leastHeight = Infinity;
      settle();
    },

    touch(target: Placed): void {
      if (covers > 0) return;
      release();
      if (!page) return;
      const { view, content } = page;
      offset = -topIn(view, content);
      isThere = true;
      viewHeight = heightOf(view);
      hold(target, content);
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
      settle();
    },

    scrollToTop(): void {
      release();
      scrollTo(0);
    },

    /** Whether the reader has touched something on a card, such as a tab, that is still there. */
    isTouched: () => touched.some(({ element }) => element.parentElement !== page?.content),

    release,

    /** Tells where the page is, and the furthest place to which it could be scrolled then. */
    scrolled(y: number, end = Infinity): void {
      if (Math.abs(offset - y) < 1) isThere = true;
      // Android scrolls back a page that is too short for a moment, before it makes the room below the content.
      else if (offset >= end + 1 && (step || touched.length > 0)) scrollTo(offset);
      else if (isThere || !step) {
        // The reader has gone on, with a finger, a screen reader or a mouse.
        offset = y;
        isThere = true;
        step = null;
        // What was touched no longer tells what he looks at once it is out of sight.
        const [row] = touched;
        if (page && row && !isInSight(row.element, page.content)) hold(page.content, page.content);
      }
    },

    /**
     * Scrolls again when the page's size has changed, since Android scrolls before the layout, and then no further than
     * the page was long.
     */
    resized(): void {
      settle();
      if (!isThere) scrollTo(offset);
    },

    /** Brings what a tap has opened into sight. */
    open(element: Placed): void {
      opened.push(element);
      settle();
    },
  };
}
