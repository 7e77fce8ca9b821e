import { useFocusEffect } from "expo-router";
import {
  type ComponentRef,
  createContext,
  type Ref,
  useCallback,
  useContext,
  useImperativeHandle,
  useLayoutEffect,
  useRef,
  useState,
} from "react";
import { ScrollView, type ScrollViewProps, StyleSheet, View, type ViewProps } from "react-native";
import { useFont } from "../theme/fonts";
import { createSteadyPage, type Placed, type SteadyPage } from "./steady-page";
import { TapShield } from "./tap-shield";

/** The page around an element; null in a sheet, whose content must not scroll the page behind it. */
export const PageInSight = createContext<SteadyPage | null>(null);

interface SteadyScrollProps extends Omit<ScrollViewProps, "ref"> {
  ref?: Ref<SteadyPage>;
}

/** A page that doesn't move under the finger when lines above it come and go. */
export function SteadyScroll({ ref, contentContainerStyle, children, ...props }: SteadyScrollProps) {
  const view = useRef<ScrollView>(null);
  const content = useRef<ComponentRef<typeof View>>(null);
  const [room, setRoom] = useState(0);
  const [page] = useState(() => createSteadyPage(setRoom));
  const scrollTo = (y: number) => view.current?.scrollTo({ y, animated: false });
  useImperativeHandle(ref, () => page, [page]);
  // Settles the page after each drawing, since new content may have moved what was touched.
  useLayoutEffect(() => {
    page.attach({ view: placed(view.current), content: placed(content.current), scrollTo });
    page.settle();
  });
  // Scrolls once the room below the content has changed, since only then the page is long enough to go back to where it
  // was.
  useLayoutEffect(() => page.resized(), [page, room]);
  return (
    <PageInSight value={page}>
      <ScrollView
        {...props}
        ref={view}
        // Lets the content of a short page be centred.
        contentContainerStyle={styles.whole}
        scrollEventThrottle={16}
        onScroll={({ nativeEvent }) => page.scrolled(nativeEvent.contentOffset.y)}
        onContentSizeChange={page.resized}
      >
        <View
          ref={content}
          collapsable={false}
          // React Native calls this at the start of every touch, whichever element takes the touch afterwards.
          onStartShouldSetResponderCapture={({ target }) => {
            page.touch(placed(target));
            return false;
          }}
          style={contentContainerStyle}
        >
          {children}
        </View>
        <View style={{ height: room }} />
      </ScrollView>
    </PageInSight>
  );
}

/**
 * Returns the ref for a notice. A new warning or danger that appears in sight stays in sight. A danger above the page's
 * step comes into sight and stays there until somebody touches the page.
 */
export function useKeptInSight(tone: string) {
  const element = useRef<ComponentRef<typeof View>>(null);
  const page = useContext(PageInSight);
  useLayoutEffect(() => {
    if (tone === "danger" || tone === "warning") return page?.add(placed(element.current), tone);
  }, [page, tone]);
  return element;
}

/**
 * Scrolls the page to where each new step begins: at what the reader needs for it, which gets the returned ref.
 * Otherwise the next stop's buttons would appear where a driver has just closed the stop before. A new topic begins at
 * the page's top if it has no step, or if the reader has touched the page to choose it.
 *
 * `lineBelow` tells whether a line below the page takes some of its room. When that changes, the page goes back to
 * where its step begins, unless somebody has touched the page since.
 */
export function useStartOfStep(topic: string, step: string | undefined, lineBelow = false) {
  const needed = useRef<ComponentRef<typeof View>>(null);
  const page = useContext(PageInSight);
  const font = useFont()?.fontFamily;
  const shown = useRef<{ topic?: string; step?: string; font?: string; lineBelow?: boolean }>({});
  // Waits until the screen is in front, since a page below another one can't be scrolled.
  useFocusEffect(
    useCallback(() => {
      const before = shown.current;
      shown.current = { topic, step, font, lineBelow };
      // The step's texts take more room once their font has been loaded, and a line below the page takes room from
      // them.
      const hasOtherRoom = before.font !== font || before.lineBelow !== lineBelow;
      if (before.topic === topic && before.step === step && !(hasOtherRoom && page?.isAtStep())) return;
      const fromTop = before.topic !== topic && (!step || page?.isTouched());
      if (fromTop || !needed.current) page?.scrollToTop();
      else page?.begin(placed(needed.current));
    }, [page, topic, step, font, lineBelow]),
  );
  return needed;
}

interface OpenedProps extends ViewProps {
  /**
   * Names what the tap has chosen. With another name the content is scrolled into sight again, with null it isn't.
   */
  topic?: string | null;
  /** What came before. With another value the content is scrolled into sight again, but it still takes taps. */
  after?: string | null;
}

/**
 * Content that a tap has opened, or that is used next. The page scrolls it into sight. It ignores a quick second tap,
 * which is meant for what was there before.
 */
export function Opened({ topic = "", after, ...props }: OpenedProps) {
  const element = useRef<ComponentRef<typeof View>>(null);
  const page = useContext(PageInSight);
  useLayoutEffect(() => {
    if (topic !== null) return page?.add(placed(element.current), "opened");
  }, [page, topic, after]);
  return (
    <View ref={element} collapsable={false}>
      <TapShield topic={topic ?? ""} {...props} />
    </View>
  );
}

const styles = StyleSheet.create({ whole: { flexGrow: 1 } });

/** Gives an element the type `Placed`, since React Native's own types don't tell yet what its elements can do. */
const placed = (element: unknown) => element as Placed;
