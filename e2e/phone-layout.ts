import { loadYoga, type MeasureFunction, type Node, type Yoga } from "yoga-layout/load";

/** Browsers round otherwise than React Native, by less than this many points. */
const TOLERANCE = 2;

/** An element, and what React Native's layout engine Yoga makes of it. */
interface Part {
  element: HTMLElement;
  node: Node;
  isText: boolean;
  /** What it scrolls in, or else the dialog or page that it belongs to. */
  frame: Element;
}

/** React's record of a component or of an element. */
interface Fiber {
  type: { displayName?: string } | string | null;
  memoizedProps: { style?: unknown };
  stateNode: unknown;
  child: Fiber | null;
  sibling: Fiber | null;
}

/** A component of React Native, with the style that the app gives it on phones, too. */
interface Component {
  name: string;
  style: object;
}

/** Finds out from React's records which component drew each element. */
function readComponents(): Map<unknown, Component> {
  const components = new Map<unknown, Component>();
  const read = ({ type, memoizedProps, stateNode, child }: Fiber, outer?: Component): void => {
    let component = outer;
    if (typeof type === "string") {
      if (outer) components.set(stateNode, outer);
      component = undefined;
    } else if (type?.displayName && /^(View|Text|TextInput)$/.test(type.displayName)) {
      const style = Object.assign({}, ...[memoizedProps.style].flat(Infinity));
      component = { name: type.displayName, style };
    }
    for (let inner = child; inner; inner = inner.sibling) read(inner, component);
  };
  const records = Object.entries(document.getElementById("root")!);
  read(records.find(([name]) => name.startsWith("__reactContainer"))![1].stateNode.current);
  return components;
}

/** What Yoga's constants begin with for styles whose values are words, such as `justifyContent`. */
const words = { align: "ALIGN", justify: "JUSTIFY", flexDirection: "FLEX_DIRECTION", flexWrap: "WRAP" };
const lengths = /^((min|max)?(width|height)|flex(grow|shrink|basis)?|aspectRatio)$/i;
/** `marginTop` is the margin of the upper edge, `top` alone its position. */
const edges = /^(margin|padding|border)?(horizontal|vertical|left|right|top|bottom|start|end)?(width)?$/i;

function applyStyle(yoga: Yoga, node: Node, style: object): void {
  const constant = (kind: string, word: string) =>
    yoga[`${kind}_${word.replace("-", "_")}`.toUpperCase() as "EDGE_ALL"];
  const set = (name: string, ...values: unknown[]) =>
    node[`set${name[0]!.toUpperCase()}${name.slice(1)}` as "setMargin"](...(values as [number, number]));

  for (const [name, value] of Object.entries(style)) {
    const [, box, edge] = edges.exec(name) ?? [];
    const kind = words[name.replace(/(Content|Items|Self)$/, "") as keyof typeof words];
    if (value === null || value === undefined) continue;
    if (kind) set(name, constant(kind, value));
    else if (lengths.test(name)) set(name, value);
    else if (box || edge) set(box ?? "position", constant("EDGE", edge ?? "all"), value);
    else if (/gap$/i.test(name)) set("gap", constant("GUTTER", name.slice(0, -3) || "all"), value);
  }
}

/** Has the browser measure a text for Yoga. */
function measure(yoga: Yoga, { style }: HTMLElement, computed: CSSStyleDeclaration): MeasureFunction {
  return (width, widthMode, height, heightMode) => {
    style.maxWidth = widthMode === yoga.MEASURE_MODE_UNDEFINED ? "none" : `${width}px`;
    const needed = parseFloat(computed.height);
    return {
      // A little wider, since a text breaks if rounding makes its room too narrow.
      width: parseFloat(computed.width) + 0.1,
      height: heightMode === yoga.MEASURE_MODE_UNDEFINED ? needed : Math.min(needed, height),
    };
  };
}

const scrolls = (element: Element) => /auto|scroll/.test(getComputedStyle(element).overflow);

function readPage(yoga: Yoga): Part[] {
  const config = yoga.Config.create();
  // As React Native sets it, only without rounding, since browsers don't round.
  config.setUseWebDefaults(false);
  config.setErrata(yoga.ERRATA_ALL);
  config.setPointScaleFactor(0);
  const components = readComponents();
  const parts: Part[] = [];

  const add = (element: HTMLElement, frame: Element, around?: Node): void => {
    const computed = getComputedStyle(element);
    if (computed.display === "none") return;
    const component = components.get(element);
    // A dialog takes the window, whatever is around it.
    const outer = computed.position === "fixed" ? undefined : around;
    const node = yoga.Node.create(config);
    parts.push({ element, node, isText: component?.name === "Text", frame });
    applyStyle(yoga, node, component?.style ?? {});
    if (!outer || !component) {
      // The window and pictures are as large as in the browser.
      const { width, height } = element.getBoundingClientRect();
      node.setWidth(width);
      node.setHeight(height);
    }
    outer?.insertChild(node, outer.getChildCount());
    if (computed.position === "absolute") node.setPositionType(yoga.POSITION_TYPE_ABSOLUTE);
    if (component?.name.startsWith("Text")) return node.setMeasureFunc(measure(yoga, element, computed));
    node.setDirection(computed.direction === "rtl" ? yoga.DIRECTION_RTL : yoga.DIRECTION_LTR);
    if (scrolls(element)) node.setOverflow(yoga.OVERFLOW_SCROLL);
    if (element instanceof SVGElement) return;
    const inner = !outer || scrolls(element) ? element : frame;
    for (const child of element.children) add(child as HTMLElement, inner, node);
  };
  add(document.body, document.body);
  return parts;
}

/** Puts everything where a phone has it, and returns a function that puts it back. */
function layOutAsOnPhone(parts: Part[]): () => void {
  const before = parts.map(({ element }) => [element, element.style.cssText, element.scrollTop] as const);
  const moved = parts.filter(({ node }) => node.getParent());
  for (const { element } of moved)
    element.style.cssText += `; position: absolute; inset: auto; margin: 0; box-sizing: content-box;
      width: max-content; min-width: 0; max-width: none; height: auto; min-height: 0; max-height: none`;
  for (const { node } of parts) if (!node.getParent()) node.calculateLayout(undefined, undefined);
  for (const { element, node } of moved) {
    const { left, top, width, height } = node.getComputedLayout();
    const { clientLeft, clientTop } = element.parentElement!;
    element.style.cssText += `; left: ${left - clientLeft}px; top: ${top - clientTop}px;
      box-sizing: border-box; width: ${width}px; max-width: none; height: ${height}px`;
  }
  return () => {
    for (const [element, style] of before) element.style.cssText = style;
    for (const [element, , scrolled] of before) element.scrollTop = scrolled;
  };
}

/** What a person sees of a text, or of something to press. */
function lookAt({ element, isText, frame }: Part) {
  const rect = element.getBoundingClientRect();
  const { scrollWidth, clientWidth, scrollHeight, clientHeight } = element;
  const content = document.createRange();
  content.selectNodeContents(element);
  const [line] = content.getClientRects();
  return {
    rect,
    isOut:
      rect.left < -TOLERANCE ||
      rect.right > innerWidth + TOLERANCE ||
      (!scrolls(frame) && rect.bottom > innerHeight + TOLERANCE),
    isCut: scrollWidth > clientWidth + TOLERANCE || scrollHeight > clientHeight + TOLERANCE,
    lines: isText && line ? Math.round(content.getBoundingClientRect().height / line.height) : 0,
  };
}

const overlap = (one: DOMRect, other: DOMRect) =>
  Math.min(one.right, other.right) - Math.max(one.left, other.left) > TOLERANCE &&
  Math.min(one.bottom, other.bottom) - Math.max(one.top, other.top) > TOLERANCE;

/**
 * Lists what a person would see go wrong on a phone, but not in the browser. React Native lays pages out with its own
 * engine, Yoga: in a row that wraps, for one, a text that may shrink gets a few points instead of a line of its own.
 */
export async function findFaults(): Promise<string[]> {
  const yoga = await loadYoga();
  const parts = readPage(yoga);
  if (!parts.some(({ isText }) => isText))
    throw new Error("React no longer tells what drew the page's elements");
  const shown = parts.filter(({ element, isText }) => isText || element.tabIndex === 0);
  const inBrowser = shown.map(lookAt);
  const putBack = layOutAsOnPhone(parts);
  // A picture taken here would show the page as a phone does.
  const onPhone = shown.map(lookAt);
  putBack();
  const nameOf = ({ element }: Part) => `"${element.ariaLabel ?? element.textContent}"`;
  return shown.flatMap((part, index) => {
    const [browser, phone] = [inBrowser[index]!, onPhone[index]!];
    const covered = shown.find(
      (other, before) =>
        before < index &&
        other.frame === part.frame &&
        !other.element.contains(part.element) &&
        overlap(onPhone[before]!.rect, phone.rect) &&
        !overlap(inBrowser[before]!.rect, browser.rect),
    );
    const faults = [
      phone.isCut && !browser.isCut && "is cut off",
      !phone.isCut && phone.lines > browser.lines && `has ${phone.lines} lines instead of ${browser.lines}`,
      phone.isOut && !browser.isOut && "is out of the window",
      covered && `lies over ${nameOf(covered)}`,
    ];
    return faults.filter(Boolean).map((fault) => `${nameOf(part)} ${fault}`);
  });
}
