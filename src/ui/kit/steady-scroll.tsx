import {
  type ComponentRef,
  createContext,
  type Ref,
  type RefObject,
  useContext,
  useImperativeHandle,
  useLayoutEffect,
  useRef,
  useState,
} from "react";
import { ScrollView, type ScrollViewProps, StyleSheet, View, type ViewProps } from "react-native";
import { createSteadyPage, type Placed, type SteadyPage } from "./steady-page";
import { TapShield } from "./tap-shield";

const PageInSight = createContext<SteadyPage | null>(null);

export interface PageScroller {
  /** Goes to the page's top, whatever was touched before. */
  scrollToTop(): void;
  /**
   * Goes to a place at which a step begins, by itself the step's top, and keeps the step there. What is `needed` for
   * it comes into sight, even if the place leaves it.
   */
  begin(step: ComponentRef<typeof View> | null, y?: number, needed?: RefObject<View | null>): void;
  /** What comes next may move what was touched. */
  release(): void;
  /** Whether the reader has gone on from where the page began. */
  isTouched(): boolean;
  /** Whether the page is where a step began, and nobody has touched it since. */
  isAtStep(): boolean;
}

interface SteadyScrollProps extends Omit<ScrollViewProps, "ref"> {
  ref?: Ref<PageScroller>;
}

/** A page that doesn't move under the finger when lines above it come and go. */
export function SteadyScroll({ ref, contentContainerStyle, children, ...props }: SteadyScrollProps) {
  const view = useRef<ScrollView>(null);
  const content = useRef<ComponentRef<typeof View>>(null);
  const [room, setRoom] = useState(0);
  const [page] = useState(() => createSteadyPage(setRoom));
  const scrollTo = (y: number) => view.current?.scrollTo({ y, animated: false });
  useImperativeHandle(ref, () => ({
    scrollToTop: () => {
      page.release();
      scrollTo(0);
    },
    begin: (step, y, needed) => page.begin(placed(step), y, needed?.current && placed(needed.current)),
    release: page.release,
    isTouched: page.isTouched,
    isAtStep: page.isAtStep,
  }));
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
 * Keeps a warning in sight that comes where the reader can see it, and brings a danger there. Its element is in `given`
 * as well, if others need it.
 */
export function useKeptInSight(tone: string, given?: RefObject<ComponentRef<typeof View> | null>) {
  const own = useRef<ComponentRef<typeof View>>(null);
  const element = given ?? own;
  const page = useContext(PageInSight);
  useLayoutEffect(() => {
    if (tone === "danger" || tone === "warning") page?.add(placed(element.current), tone);
  }, [page, element, tone]);
  return element;
}

/** What a tap has opened. It comes into sight, and takes no second tap meant for what was there before. */
export function Opened(props: ViewProps) {
  const element = useRef<ComponentRef<typeof View>>(null);
  const page = useContext(PageInSight);
  useLayoutEffect(() => page?.add(placed(element.current), "opened"), [page]);
  return (
    <View ref={element} collapsable={false}>
      <TapShield {...props} />
    </View>
  );
}

const styles = StyleSheet.create({ whole: { flexGrow: 1 } });

/** React Native's types don't tell yet what its elements can do. */
const placed = (element: unknown) => element as Placed;
