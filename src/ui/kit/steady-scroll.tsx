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

const PageInSight = createContext<SteadyPage | null>(null);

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
  // Whatever has been drawn anew may have moved the rest.
  useLayoutEffect(() => {
    page.hold({ view: placed(view.current), content: placed(content.current), scrollTo });
    page.settle();
  });
  // Only with its new room can the page go back to where it was.
  useLayoutEffect(() => page.resized(), [page, room]);
  return (
    <PageInSight value={page}>
      <ScrollView
        {...props}
        ref={view}
        // Lets a short page stand in the middle.
        contentContainerStyle={styles.whole}
        scrollEventThrottle={16}
        onScroll={({ nativeEvent }) => page.scrolled(nativeEvent.contentOffset.y)}
        onContentSizeChange={page.resized}
      >
        <View
          ref={content}
          collapsable={false}
          // Asked at every touch, whatever becomes of it.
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
 * Keeps a warning in sight that comes where the reader can see it, and brings a danger there, unless it is no news. No
 * step begins below a danger.
 */
export function useKeptInSight(tone: string, isNews = true) {
  const element = useRef<ComponentRef<typeof View>>(null);
  const page = useContext(PageInSight);
  useLayoutEffect(() => {
    if (tone === "danger" || tone === "warning") return page?.add(placed(element.current), tone, isNews);
  }, [page, tone, isNews]);
  return element;
}

/**
 * Where the page begins: at what is needed of a step, which gets the returned ref, and there again at each further step.
 * Without a step the page begins at its top, and so does one on which the reader has chosen another topic. Else the
 * buttons of the next stop would stand where a driver has just closed this one.
 *
 * With `lineBelow`, a line below the page takes some of its room: when that changes, a page that nobody has touched
 * begins at its step again.
 */
export function useStartOfStep(topic: string, step: string | undefined, lineBelow = false) {
  const needed = useRef<ComponentRef<typeof View>>(null);
  const page = useContext(PageInSight);
  const font = useFont()?.fontFamily;
  const shown = useRef<{ topic?: string; step?: string; font?: string; lineBelow?: boolean }>({});
  // A page below another one can't be scrolled.
  useFocusEffect(
    useCallback(() => {
      const before = shown.current;
      shown.current = { topic, step, font, lineBelow };
      // In a font that comes later, the step's texts take more room.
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
  /** Names the tap's choice: with another name all this comes into sight again, and with null it stays where it is. */
  topic?: string | null;
}

/** What a tap has opened. It comes into sight, and takes no second tap meant for what was there before. */
export function Opened({ topic = "", ...props }: OpenedProps) {
  const element = useRef<ComponentRef<typeof View>>(null);
  const page = useContext(PageInSight);
  useLayoutEffect(() => {
    if (topic !== null) return page?.add(placed(element.current), "opened");
  }, [page, topic]);
  return (
    <View ref={element} collapsable={false}>
      <TapShield topic={topic ?? ""} {...props} />
    </View>
  );
}

const styles = StyleSheet.create({ whole: { flexGrow: 1 } });

/** React Native's types don't tell yet what its elements can do. */
const placed = (element: unknown) => element as Placed;
