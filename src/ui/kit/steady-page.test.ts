/*
 * Checks the rules of `createSteadyPage` by themselves, on a page without any delay. Tests change
 * `heights` or `size.view` and then call `draw`, which makes the page measure again and scroll at
 * once. `scrollTo` serves both the page's commands and the reader's scrolling, and reports each
 * real move straight back to the page. The page has to tell the two apart by comparing the report
 * with the place it asked for.
 */
import { createSteadyPage, type Placed } from "./steady-page";

/** A page of rows, of which the view shows a part. The rows' `heights` and the view's height may change at any time. */
function openPage(heights: Record<string, number>) {
  let scrolled = 0;
  const size = { view: 400, room: 0 };
  const rect = (top: number, height: number) => ({ top, bottom: top + height });
  const root = { isConnected: true, parentElement: null, children: [] };
  const view: Placed = { ...root, getBoundingClientRect: () => rect(0, size.view) };
  const whole = () => Object.values(heights).reduce((sum, one) => sum + one, 0);
  const children: Placed[] = [];
  // The room isn't part of the content's height, since the page works out the room it needs from
  // the height of the rows alone.
  const content: Placed = { ...root, children, getBoundingClientRect: () => rect(-scrolled, whole()) };
  const row = (name: string, parentElement = content): Placed => ({
    // Deleting a name from `heights` takes the row off the page, also for elements that the page
    // already holds.
    get isConnected() {
      return name in heights;
    },
    parentElement,
    children: [],
    getBoundingClientRect: () => {
      const names = Object.keys(heights);
      const above = names.slice(0, names.indexOf(name)).reduce((sum, one) => sum + heights[one]!, 0);
      return rect(above - scrolled, heights[name]!);
    },
  });
  children.push(...Object.keys(heights).map((name) => row(name)));
  const page = createSteadyPage((room) => (size.room = room));
  // Tells only of scrolling that has moved the page, as phones and browsers do.
  const scrollTo = (y: number) => {
    const next = Math.min(y, Math.max(0, whole() + size.room - size.view));
    if (next === scrolled) return;
    scrolled = next;
    // No furthest place is given, so the page never takes this for Android scrolling back a page
    // that is too short.
    page.scrolled(scrolled);
  };
  const draw = () => page.attach({ view, content, scrollTo });
  draw();
  return { page, content, row, heights, size, draw, scrollTo, scrolled: () => scrolled };
}

// The row's shift is added to the page's place: 100 + 80 = 180 and 500 - 300 = 200. The third sum,
// 100 - 300, is below zero and ends at the top.
test.each([
  { what: "a line that comes above it", from: 100, line: 80, to: 180 },
  { what: "a card that closes above it", from: 500, line: -300, to: 200 },
  { what: "more closing than is scrolled away", from: 100, line: -300, to: 0 },
])("the touched row stays where it is through $what", ({ from, line, to }) => {
  const { page, row, heights, draw, scrollTo, scrolled } = openPage({ head: 400, touched: 60, rest: 2000 });
  scrollTo(from);
  page.touch(row("touched"));
  heights.head! += line;
  draw();
  expect(scrolled()).toBe(to);
});

test("a row stays where it is after a tap on a text that has no place of its own", () => {
  const { page, row, heights, draw, scrollTo, scrolled } = openPage({ head: 400, touched: 60, rest: 2000 });
  scrollTo(100);
  const getBoundingClientRect = () => ({ top: 0, bottom: 0 });
  // The text measures zero, so the page skips it and holds the row around it.
  page.touch({ isConnected: true, parentElement: row("touched"), children: [], getBoundingClientRect });
  heights.head! += 80;
  draw();
  expect(scrolled()).toBe(180);
});

test("a touch between two cards holds the first card in sight", () => {
  const { page, content, heights, draw, scrollTo, scrolled } = openPage({ head: 100, card: 300, rest: 2000 });
  scrollTo(150);
  // The content itself is no card, so the page looks for the first one in sight. At 150 the head,
  // which ends at 100, is gone, and the card from 100 to 400 is held.
  page.touch(content);
  heights.head = 180;
  draw();
  expect(scrolled()).toBe(230);
});

test.each(["on it", "beside it"])("the next card stays when the first one goes after a touch %s", (where) => {
  const { page, content, row, heights, draw, scrollTo, scrolled } = openPage({
    head: 100,
    line: 60,
    rest: 2000,
  });
  scrollTo(120);
  page.touch(where === "on it" ? row("line") : content);
  // The rest was held as well, behind the line. It moves from 160 to 100, so the page goes from
  // 120 to 60.
  delete heights.line;
  draw();
  expect(scrolled()).toBe(60);
});

test.each([
  { where: "above it", line: "head", to: 280 },
  { where: "between it and what was touched", line: "between", to: 200 },
])(
  "once what was touched is out of sight, the first card in sight stays when a line comes $where",
  (story) => {
    const { page, row, heights, draw, scrollTo, scrolled } = openPage({
      head: 100,
      card: 300,
      between: 400,
      touched: 60,
      rest: 2000,
    });
    scrollTo(700);
    page.touch(row("touched"));
    // The view now shows 200 to 600, and the touched row begins at 800. The page lets go of it and
    // holds the card at 100 instead, which a line further down doesn't move.
    scrollTo(200);
    heights[story.line]! += 80;
    draw();
    expect(scrolled()).toBe(story.to);
  },
);

// The view shrinks from 400 to 336. A row that ended at 400 has 64 covered, no more than the view
// lost, so the page scrolls by 64. One that ended at 401 was already cut off and is left alone.
test.each([
  { what: "uncovers a touched row whose end was in sight", touched: 300, to: 64 },
  { what: "moves no row that went on below the view", touched: 301, to: 0 },
])("a message that takes room from the page $what", ({ touched, to }) => {
  const { page, row, size, draw, scrolled } = openPage({ head: 100, touched, rest: 2000 });
  page.touch(row("touched"));
  size.view -= 64;
  draw();
  expect(scrolled()).toBe(to);
});

// The card is at 230 and what is needed at 350. Beginning at the card gives 230 - 12 = 218. A
// height of 300 needs 350 + 300 + 8 - 400 = 258. A height of 500 would need 458, but its own top
// must stay in sight, so 350 - 8 = 342 is the limit.
test.each<{ what: string; needed: number; to: number }>([
  { what: "at the card with what is needed", needed: 200, to: 218 },
  { what: "lower if that brings all that is needed into sight", needed: 300, to: 258 },
  { what: "with what is needed if that is higher than the page", needed: 500, to: 342 },
])("a step begins $what", ({ needed, to }) => {
  const { page, row, scrolled } = openPage({ head: 200, line: 30, title: 120, needed, rest: 2000 });
  page.begin(row("needed", row("title")));
  expect(scrolled()).toBe(to);
});

test("what is needed for a step stays in sight until somebody touches the page or scrolls it", () => {
  const { page, row, heights, size, draw, scrollTo, scrolled } = openPage({
    head: 200,
    step: 300,
    rest: 2000,
  });
  const begin = () => {
    page.begin(row("step"));
    return scrolled();
  };
  expect(begin()).toBe(188);
  heights.head = 250;
  draw();
  expect(scrolled()).toBe(238);
  size.view = 280;
  draw();
  // At a height of 280 the step no longer fits, so its top decides: 250 - 8 = 242.
  expect(scrolled()).toBe(242);
  // A message that goes moves nothing.
  size.view = 400;
  draw();
  expect(scrolled()).toBe(242);
  page.touch(row("rest"));
  heights.step = 390;
  draw();
  expect(scrolled()).toBe(332);
  // A new step forgets the least height of 280 and measures with 400. The step has grown to 390
  // and with its margin still doesn't fit, which gives 242 again.
  expect(begin()).toBe(242);
  scrollTo(500);
  draw();
  expect(scrolled()).toBe(500);
});

test("a page that began at its top isn't thrown back there once a screen reader has scrolled it", () => {
  const { page, draw, scrollTo, scrolled } = openPage({ rest: 2000 });
  page.scrollToTop();
  scrollTo(500);
  page.resized();
  draw();
  expect(scrolled()).toBe(500);
});

test("a page below another one isn't moved", () => {
  const { page, row, heights, size, draw, scrolled } = openPage({ head: 200, step: 300, rest: 2000 });
  page.begin(row("step"));
  // A view without height stops the page before it measures, so the head that goes has no effect.
  size.view = 0;
  heights.head = 0;
  draw();
  expect(scrolled()).toBe(188);
});

test("a page that opens at a step gets there once it is laid out", () => {
  const { page, row, heights, scrolled } = openPage({ head: 200, step: 0 });
  // The content is still shorter than the view, so the step can only begin at 0. It must be
  // remembered for the next measuring.
  page.begin(row("step"));
  heights.step = 2000;
  page.resized();
  expect(scrolled()).toBe(192);
});

// The opened part begins at 360, or at 660 in the last case. A height of 150 needs 360 + 150 + 16
// - 400 = 126. A height of 400 would need 376, but the page stops at the part's own top. A height
// of 900 can't fit, so the page stops at 300 - 56 = 244 to keep the tapped row, unless the part
// would begin below the view even then.
test.each([
  { what: "comes into sight whole", height: 150, to: 126 },
  { what: "does so even if what was tapped leaves it", height: 350, to: 326 },
  { what: "may fill the page", height: 400, to: 360 },
  { what: "leaves what was tapped in sight when it is too high for that", height: 900, to: 244 },
  { what: "doesn't when it would be out of sight itself", height: 900, between: 300, to: 660 },
])("what a tap opens $what", ({ height, between = 0, to }) => {
  const { page, row, heights, draw, scrolled } = openPage({
    head: 300,
    touched: 60,
    between,
    opened: 0,
    rest: 2000,
  });
  page.touch(row("touched"));
  heights.opened = height;
  page.open(row("opened"));
  draw();
  expect(scrolled()).toBe(to);
});

test("what a tap opens comes into sight at once, also in the place of something else", () => {
  const { page, row, scrolled } = openPage({ head: 300, touched: 60, opened: 150, rest: 2000 });
  page.touch(row("touched"));
  page.open(row("opened"));
  // There is no drawing in between: `open` itself must measure and scroll.
  expect(scrolled()).toBe(126);
});

test("a touch counts only on a card, and for as long as what was touched is there", () => {
  const { page, content, row, heights, draw } = openPage({ head: 100, line: 60, rest: 2000 });
  // One element lies within another here, since `isTouched` counts only what is inside a card, not
  // the card itself.
  page.touch(row("line", row("line")));
  expect(page.isTouched()).toBe(true);
  delete heights.line;
  draw();
  expect(page.isTouched()).toBe(false);
  page.touch(content);
  expect(page.isTouched()).toBe(false);
});

test("what is used next comes to the same place from above and from below", () => {
  const { page, row, draw, scrollTo, scrolled } = openPage({ head: 1000, next: 100, rest: 2000 });
  const places = [0, 2000].map((from) => {
    scrollTo(from);
    page.touch(row("rest"));
    page.open(row("next"));
    draw();
    return scrolled();
  });
  // Both ways lead to 1000 + 100 + 16 - 400 = 716, which shows the row at the bottom of the view.
  expect(places).toEqual([716, 716]);
});

test("a tap may remove what it hit: then what stood around it stays", () => {
  const { page, row, heights, draw, scrollTo, scrolled } = openPage({ head: 400, card: 60, rest: 2000 });
  scrollTo(100);
  // The copy gets a plain `isConnected`, so that the button can go while its card stays.
  const button = { ...row("card"), isConnected: true, parentElement: row("card") };
  page.touch(button);
  button.isConnected = false;
  heights.head = 450;
  draw();
  expect(scrolled()).toBe(150);
});

test("a page at its end stays where it is when a line below it goes", () => {
  const { size, draw, scrollTo, scrolled, page, row } = openPage({ rows: 1000 });
  scrollTo(600);
  page.touch(row("rows"));
  size.view = 450;
  draw();
  // Staying at 600 in a view of 450 takes a length of 1050, and the rows give 1000. At the top no
  // room is needed, so it goes again.
  expect(size.room).toBe(50);
  page.resized();
  expect(scrolled()).toBe(600);
  scrollTo(0);
  draw();
  expect(size.room).toBe(0);
});
