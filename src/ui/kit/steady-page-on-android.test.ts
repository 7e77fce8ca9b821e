/*
 * Simulates a phone that lags behind JavaScript and checks where a page from `createSteadyPage`
 * comes to rest on it. What JavaScript knows (`js`) and what the phone shows (`phone`) are kept
 * apart. Drawing lays the page out and hands it its parts, upon which it queues scroll commands.
 * In each frame of `rest`, `show` runs these on the phone, and then `hear` reports the outcome. A
 * test that calls `show` or `hear` alone gets the two sides out of step.
 */
import { createSteadyPage, type Placed } from "./steady-page";

/**
 * A page on Android. JavaScript lays out and measures at once. In the next frame the phone runs the commands, then lays
 * out the view, which scrolls back a page that is too short, and only then its content. JavaScript hears of it last:
 * first of the layout, then of the last place to which the page was scrolled.
 */
function openPage(heights: Record<string, number>, viewHeight: number) {
  const js = { view: viewHeight, room: 0, top: 0 };
  const phone = { view: viewHeight, length: 0, y: 0 };
  let wanted = 0;
  let laidOut = { view: 0, length: 0 };
  let commands: number[] = [];
  let layoutEvents = 0;
  let news: { y: number; end: number } | null = null;
  const sum = (all: number[]) => all.reduce((total, one) => total + one, 0);
  const rect = (top: number, height: number) => ({ top, bottom: top + height });
  const root = { isConnected: true, parentElement: null, children: [] };
  const view: Placed = { ...root, getBoundingClientRect: () => rect(0, js.view) };
  const content: Placed = {
    ...root,
    getBoundingClientRect: () => rect(-js.top, sum(Object.values(heights))),
  };
  const row = (name: string, parentElement = content): Placed => ({
    ...root,
    parentElement,
    getBoundingClientRect: () => {
      const above = Object.keys(heights).indexOf(name);
      return rect(sum(Object.values(heights).slice(0, above)) - js.top, heights[name]!);
    },
  });
  const page = createSteadyPage((room) => (wanted = room));
  const parts = { view, content, scrollTo: (y: number) => void commands.push(y) };
  const layOut = () => {
    // The length never falls below the view's height, as with `flexGrow: 1` in the real scroll
    // view: 360 of rows in a view of 393 give 393, which leaves nothing to scroll.
    const next = { view: js.view, length: Math.max(js.view, sum(Object.values(heights)) + js.room) };
    layoutEvents += Number(next.view !== laidOut.view) + Number(next.length !== laidOut.length);
    laidOut = next;
  };
  const drawRoom = () => {
    // Each new room is laid out and may make the page ask for another, so this goes on until the
    // room drawn is the room wanted.
    while (wanted !== js.room) {
      js.room = wanted;
      layOut();
      page.attach(parts);
      page.resized();
    }
  };
  const draw = () => {
    layOut();
    page.attach(parts);
    drawRoom();
  };
  /** Scrolls the page, as fingers, screen readers and commands do. */
  const move = (to: number) => {
    const end = phone.length - phone.view;
    const y = Math.max(0, Math.min(to, end));
    if (y !== phone.y) news = { y, end };
    phone.y = y;
  };
  const show = () => {
    for (const y of commands.splice(0)) move(y);
    phone.view = laidOut.view;
    // The new view meets the old length here, so a page at its end is pushed up, and the longer
    // content doesn't bring it back by itself.
    move(phone.y);
    phone.length = laidOut.length;
    move(phone.y);
  };
  const hear = () => {
    if (news) js.top = news.y;
    // Counted and cleared first, since `drawRoom` may lay out again, and those events belong to
    // the next frame.
    const due = layoutEvents;
    layoutEvents = 0;
    for (let event = 0; event < due; event++) {
      page.resized();
      drawRoom();
    }
    if (news) page.scrolled(news.y, news.end);
    news = null;
    drawRoom();
  };
  const rest = () => {
    for (let frame = 0; frame < 8; frame++) {
      show();
      hear();
    }
  };
  const scroll = (y: number) => {
    move(y);
    rest();
  };
  /** The keyboard's frame changes the view's height without drawing the page. */
  const resize = (height: number, drawn = true) => {
    js.view = height;
    if (drawn) draw();
    else layOut();
    rest();
  };
  draw();
  rest();
  return { page, row, heights, draw, move, show, hear, rest, scroll, resize, at: () => phone.y };
}

test("a page that opened with goods to photograph isn't thrown back to them once it has been scrolled", () => {
  const { page, row, draw, rest, scroll, at } = openPage({ head: 300, goods: 200, rest: 3000 }, 393);
  // With no step and nothing touched, the page only remembers this. The touch below must drop it,
  // or a later drawing would scroll back to the goods.
  page.open(row("goods"));
  draw();
  page.touch(row("rest"));
  scroll(1500);
  draw();
  rest();
  expect(at()).toBe(1500);
});

test("a page at its end stays where it is when a message below it goes", () => {
  const { page, row, scroll, resize, at } = openPage({ rows: 940, last: 60 }, 300);
  scroll(700);
  page.touch(row("last"));
  // The end is at 1000 - 364 = 636 until the room of 64 is laid out, so the phone slides there and
  // reports it. As 700 lies beyond that end, the page repeats its command.
  resize(364);
  expect(at()).toBe(700);
});

test("a finger that scrolls on while a line comes isn't thrown back by the next message", () => {
  const { page, row, heights, draw, move, show, hear, scroll, resize, at } = openPage(
    { head: 200, touched: 60, rest: 3000 },
    393,
  );
  scroll(100);
  page.touch(row("touched"));
  heights.head = 260;
  draw();
  hear();
  // JavaScript is late by a frame, and hears only of the finger.
  show();
  move(at() + 10);
  // The phone ran the command to 160, but the finger's 170 is all that is reported. The page must
  // take that as its new place instead of waiting for 160.
  hear();
  scroll(600);
  resize(329);
  expect(at()).toBe(600);
});

test("no empty space stays below a form when the keyboard closes", () => {
  const { page, row, scroll, resize, at } = openPage({ form: 1100, note: 100, save: 56 }, 560);
  scroll(9999);
  page.touch(row("note"));
  resize(300, false);
  // The keyboard had moved the page from 696 to 900 to uncover the note. Growing by 260 counts as
  // a keyboard that goes, so the page may slide back to its end.
  resize(560, false);
  expect(at()).toBe(1256 - 560);
});

test("a step is where it was after somebody has typed on the page above it", () => {
  const { page, row, rest, resize, at } = openPage({ shift: 300, title: 230, facts: 210, rest: 300 }, 393);
  page.begin(row("facts", row("title")));
  rest();
  const before = at();
  // The footer goes, the keyboard comes, the footer comes back, the keyboard goes.
  for (const height of [530, 326, 189, 393]) resize(height);
  expect(at()).toBe(before);
});

test("what a tap opens below the page's end comes into sight", () => {
  const { page, row, heights, draw, rest, at } = openPage({ head: 300, touched: 60, opened: 0 }, 393);
  page.touch(row("touched"));
  heights.opened = 200;
  page.open(row("opened"));
  draw();
  rest();
  expect(at()).toBe(560 + 16 - 393);
});

test("a step stays in sight while lines come above it, also before JavaScript hears of the first", () => {
  const { page, row, heights, draw, show, hear, rest, at } = openPage(
    { head: 300, title: 130, facts: 210, rest: 3000 },
    393,
  );
  page.begin(row("facts", row("title")));
  rest();
  const before = at();
  for (const line of [60, 64, 56]) {
    heights.head! += line;
    draw();
    // The phone is at 348 while the second line already asks for 412. The late report of 348 must
    // not pass for the reader's own scrolling, which would end the step.
    if (line === 60) show();
    else hear();
  }
  rest();
  expect(at()).toBe(before + 180);
});

test("no empty space stands below a step at the page's end", () => {
  const { page, row, draw, rest, at } = openPage({ head: 300, title: 130, facts: 210 }, 393);
  page.begin(row("facts", row("title")));
  draw();
  rest();
  expect(at()).toBe(640 - 393);
});
