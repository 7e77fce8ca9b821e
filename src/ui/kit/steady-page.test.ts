import { createSteadyPage, type Placed } from "./steady-page";

/** A page of rows, of which the view shows a part; `heights` and the view's may change at any time. */
function openPage(heights: Record<string, number>) {
  let scrolled = 0;
  const size = { view: 400, room: 0 };
  const rect = (top: number, height: number) => ({ top, bottom: top + height });
  const root = { isConnected: true, parentElement: null };
  const view: Placed = { ...root, getBoundingClientRect: () => rect(0, size.view) };
  const whole = () => Object.values(heights).reduce((sum, one) => sum + one, 0);
  const content: Placed = { ...root, getBoundingClientRect: () => rect(-scrolled, whole()) };
  const row = (name: string): Placed => ({
    get isConnected() {
      return name in heights;
    },
    parentElement: content,
    getBoundingClientRect: () => {
      const names = Object.keys(heights);
      const above = names.slice(0, names.indexOf(name)).reduce((sum, one) => sum + heights[one]!, 0);
      return rect(above - scrolled, heights[name]!);
    },
  });
  const page = createSteadyPage((room) => (size.room = room));
  const scrollTo = (y: number) => {
    scrolled = Math.min(y, Math.max(0, whole() + size.room - size.view));
    page.scrolled(scrolled);
  };
  const draw = () => page.hold({ view, content, scrollTo });
  draw();
  return { page, row, heights, size, draw, scrollTo, scrolled: () => scrolled };
}

test.each([
  { what: "a line that comes above it", from: 100, line: 80, to: 180 },
  { what: "a card that closes above it", from: 500, line: -300, to: 200 },
  { what: "more closing than is scrolled away", from: 100, line: -300, to: 0 },
])("the touched row stays where it is through $what", ({ from, line, to }) => {
  const { page, row, heights, scrollTo, scrolled } = openPage({ head: 400, touched: 60, rest: 2000 });
  scrollTo(from);
  page.touch(row("touched"));
  heights.head! += line;
  page.settle();
  expect(scrolled()).toBe(to);
});

test("a warning that comes in sight stays there, and the row gives way", () => {
  const { page, row, heights, scrollTo, scrolled } = openPage({
    head: 200,
    warning: 0,
    touched: 60,
    rest: 2000,
  });
  scrollTo(170);
  page.touch(row("touched"));
  heights.warning = 80;
  page.add(row("warning"), "warning");
  page.settle();
  expect(scrolled()).toBe(200);
});

test.each([
  { what: "a danger above the step at which the page begins comes into sight", kind: "danger", to: 200 },
  { what: "a warning there doesn't move the step", kind: "warning", to: 330 },
  { what: "a danger doesn't either once the reader has gone on", kind: "danger", touched: true, to: 330 },
] as const)("$what", ({ kind, to, ...reader }) => {
  const { page, row, heights, scrolled } = openPage({ head: 200, notice: 0, aside: 50, step: 2000 });
  page.begin(row("step"), 250);
  if ("touched" in reader) page.touch(row("step"));
  heights.notice = 80;
  page.add(row("notice"), kind);
  page.settle();
  expect(scrolled()).toBe(to);
});

test("a step begins just above what it is told to keep in sight", () => {
  const { page, row, scrolled } = openPage({ head: 200, line: 50, rest: 2000 });
  page.begin(row("line"));
  expect(scrolled()).toBe(192);
});

test.each([
  { what: "at its top if what is needed for it is in sight there", needed: 200, to: 200 },
  { what: "lower if that brings it into sight", needed: 300, to: 258 },
  { what: "with what is needed for it if that is higher than the page", needed: 500, to: 342 },
  { what: "no lower than a danger", needed: 300, danger: "title", to: 222 },
  { what: "lower though a danger stands above the step", needed: 300, danger: "head", to: 258 },
])("a step begins $what", ({ needed, danger, to }) => {
  const { page, row, scrolled } = openPage({ head: 200, line: 30, title: 120, needed, rest: 2000 });
  if (danger) page.add(row(danger), "danger");
  page.begin(row("title"), 200, row("needed"));
  expect(scrolled()).toBe(to);
});

test("a page is at its step until somebody touches it or it is let go", () => {
  const { page, row } = openPage({ head: 200, step: 2000 });
  const begins = () => {
    page.begin(row("step"));
    return page.isAtStep();
  };
  expect([page.isAtStep(), begins()]).toEqual([false, true]);
  page.touch(row("head"));
  expect([page.isAtStep(), begins()]).toEqual([false, true]);
  page.release();
  expect(page.isAtStep()).toBe(false);
});

test("a page that opens at a step gets there once it is laid out", () => {
  const { page, row, heights, scrolled } = openPage({ head: 200, step: 0 });
  page.begin(row("step"), 200);
  heights.step = 2000;
  page.resized();
  expect(scrolled()).toBe(200);
});

test.each([
  { what: "comes into sight whole", height: 150, to: 126 },
  { what: "does so even if what was tapped leaves it", height: 350, to: 326 },
  { what: "may fill the page", height: 400, to: 360 },
  { what: "leaves what was tapped in sight when it is too high for that", height: 900, to: 244 },
])("what a tap opens $what", ({ height, to }) => {
  const { page, row, heights, scrolled } = openPage({ head: 300, touched: 60, opened: 0, rest: 2000 });
  page.touch(row("touched"));
  heights.opened = height;
  page.add(row("opened"), "opened");
  page.settle();
  expect(scrolled()).toBe(to);
});

test("a tap may remove what it hit: then what stood around it stays", () => {
  const { page, row, heights, scrollTo, scrolled } = openPage({ head: 400, card: 60, rest: 2000 });
  scrollTo(100);
  const button = { ...row("card"), isConnected: true, parentElement: row("card") };
  page.touch(button);
  button.isConnected = false;
  heights.head = 450;
  page.settle();
  expect(scrolled()).toBe(150);
});

test("a page at its end stays where it is when a line below it goes", () => {
  const { size, draw, scrollTo, scrolled, page, row } = openPage({ rows: 1000 });
  scrollTo(600);
  page.touch(row("rows"));
  size.view = 450;
  draw();
  expect(size.room).toBe(50);
  page.resized();
  expect(scrolled()).toBe(600);
  // A keyboard that closes gives back more than a line.
  size.view = 800;
  draw();
  expect(size.room).toBe(50);
  scrollTo(0);
  draw();
  expect(size.room).toBe(0);
});
