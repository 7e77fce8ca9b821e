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
  // After each drawing, since new content may have moved what was touched.
  useLayoutEffect(() =>
    page.attach({ view: placed(view.current), content: placed(content.current), scrollTo }),
  );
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
        onScroll={({ nativeEvent: { contentOffset, contentSize, layoutMeasurement } }) =>
          page.scrolled(contentOffset.y, contentSize.height - layoutMeasurement.height)
        }
        onContentSizeChange={page.resized}
        onLayout={page.resized}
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
 * Begins each new step of a page at its card. The element that gets the returned ref is what the reader needs for the
 * step. A new topic begins at the page's top if it has no step, or if the reader has touched the page to choose it.
 */
export function useStartOfStep(topic: string, step: string | undefined) {
  const needed = useRef<ComponentRef<typeof View>>(null);
  const page = useContext(PageInSight);
  const shown = useRef<{ topic?: string; step?: string }>({});
  // Waits until the screen is in front, since a page below another one can't be scrolled.
  useFocusEffect(
    useCallback(() => {
      const before = shown.current;
      shown.current = { topic, step };
      if (before.topic === topic && before.step === step) return;
      const fromTop = before.topic !== topic && (!step || page?.isTouched());
      if (fromTop || !needed.current) page?.scrollToTop();
      else page?.begin(placed(needed.current));
    }, [page, topic, step]),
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
    if (topic !== null) page?.open(placed(element.current));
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
