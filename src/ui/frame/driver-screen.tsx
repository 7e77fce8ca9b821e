import { useFocusEffect } from "expo-router";
import { type ReactNode, type RefObject, useCallback, useRef, useState } from "react";
import { Pressable, RefreshControl, StyleSheet, View, type ViewProps } from "react-native";
import { ignore } from "../../async/ignore";
import { useBusy } from "../busy";
import { useKeyboardOpen } from "../keyboard-open";
import {
  AdaptedText,
  FooterRoom,
  type PageScroller,
  SteadyScroll,
  useAdaptText,
  useCrashCountdownActive,
} from "../kit";
import { useFont } from "../theme/fonts";
import { useTheme } from "../theme/theme";
import { minTouchTarget, radius, spacing } from "../theme/tokens";
import { Banner } from "./banner";
import { DriverHeaderBand } from "./driver-header-band";
import { EmergencyPanel } from "./emergency-panel";
import { Footer } from "./footer";
import { PageFrame } from "./page-frame";
import { ProfilePanel } from "./profile-panel";

interface DriverScreenProps {
  title?: string;
  subtitle?: string;
  /** Without it there is no back link. */
  onBack?(): void;
  backLabel?: string;
  /** At the end of the title's row. */
  titleAccessory?: ReactNode;
  /** Offered in the profile panel, which it closes first. */
  headerAction?: { label: string; onPress(): void };
  children?: ReactNode;
  /** Between the body and the footer. */
  banner?: ReactNode;
  /** Makes room for what is typed while the keyboard is open. */
  footer?: ReactNode;
  /** Lets the body be pulled; the spinner stays until the promise settles. Reports its own failures. */
  onRefresh?(): unknown;
  scrollEnabled?: boolean;
  /** Heads the body. It scrolls away when another step begins. */
  overview?: ReactNode;
  /** Follow the overview. */
  notices?: ReactNode;
  /** Follows the notices, and without any it scrolls away as well. */
  aside?: ReactNode;
  /** Names what the body shows: with another name it begins at its top again. */
  topic?: string;
  /**
   * Names how far the topic has come: with another name the body begins at the notices or at its children. It opens
   * there as well if the topic has begun, which without a name it hasn't.
   */
  step?: string;
  /** A part of the overview that must not scroll away: a step begins there. */
  stepBeginsAt?: RefObject<View | null>;
  /** What the reader needs of a step. On a small page, all above it but a danger scrolls away. */
  stepNeeds?: RefObject<View | null>;
  bottomInset?: boolean;
  /** The screen is a sheet over another one. */
  onSheet?: boolean;
}

export function DriverScreen({
  title,
  subtitle,
  onBack,
  backLabel,
  titleAccessory,
  headerAction,
  children,
  banner,
  footer,
  onRefresh,
  scrollEnabled = true,
  overview,
  notices,
  aside,
  topic,
  step,
  stepBeginsAt,
  stepNeeds,
  bottomInset = true,
  onSheet = false,
}: DriverScreenProps) {
  const palette = useTheme();
  const { panel, setPanel } = usePanels();
  const close = () => setPanel(null);
  const [asking, setAsking] = useState(0);
  const typing = useKeyboardOpen();
  return (
    <PageFrame
      edges={bottomInset ? ["top", "bottom"] : ["top"]}
      barColors={{ top: palette.headerSurface, bottom: footer ? palette.surface : undefined }}
      onSheet={onSheet}
    >
      <DriverHeaderBand
        title={title}
        subtitle={subtitle}
        titleAccessory={titleAccessory}
        onProfile={() => setPanel("profile")}
        onHelp={() => setPanel("emergency")}
        back={onBack && <BackLink label={backLabel} onPress={onBack} />}
      />
      <Body
        scrollEnabled={scrollEnabled}
        overview={overview}
        notices={notices}
        aside={aside}
        topic={topic}
        step={step}
        stepBeginsAt={stepBeginsAt}
        stepNeeds={stepNeeds}
        onRefresh={onRefresh}
        style={asking > 0 ? styles.yielding : styles.scroller}
      >
        {children}
      </Body>
      <Banner>{banner}</Banner>
      {footer && (
        <FooterRoom value={setAsking}>
          <Footer hidden={typing}>{footer}</Footer>
        </FooterRoom>
      )}
      {panel === "profile" && <ProfilePanel close={close} headerAction={headerAction} />}
      {panel === "emergency" && <EmergencyPanel close={close} />}
    </PageFrame>
  );
}

/** A crash countdown closes the open panel for good. */
function usePanels() {
  const [panel, setPanel] = useState<"profile" | "emergency" | null>(null);
  const countdown = useCrashCountdownActive();
  if (countdown && panel) setPanel(null);
  return { panel, setPanel };
}

function BackLink({ label, onPress }: { label?: string; onPress(): void }) {
  const palette = useTheme();
  const adapt = useAdaptText();
  return (
    <Pressable
      role="button"
      aria-label={label && adapt(label)}
      hitSlop={8}
      onPress={onPress}
      style={({ pressed }) => [styles.back, pressed && { backgroundColor: palette.subtle }]}
    >
      <AdaptedText tone="primary" size="sm" weight="600">
        ‹ {label}
      </AdaptedText>
    </Pressable>
  );
}

type BodyProps = Pick<
  DriverScreenProps,
  | "children"
  | "onRefresh"
  | "scrollEnabled"
  | "overview"
  | "notices"
  | "aside"
  | "topic"
  | "step"
  | "stepBeginsAt"
  | "stepNeeds"
> &
  Pick<ViewProps, "style">;

function Body({ children, onRefresh, overview, notices, aside, topic, ...props }: BodyProps) {
  const { step, stepBeginsAt, stepNeeds, ...view } = props;
  const palette = useTheme();
  const { busy: refreshing, run } = useBusy();
  const scroller = useRef<PageScroller>(null);
  const head = useRef<View>(null);
  const side = useRef<View>(null);
  const main = useRef<View>(null);
  const refresh = () => {
    // Who pulls the page wants to see what comes.
    scroller.current?.release();
    // The screen says what went wrong.
    void run(async () => onRefresh?.()).catch(ignore);
  };
  return (
    <SteadyScroll
      ref={scroller}
      {...view}
      contentContainerStyle={styles.body}
      keyboardShouldPersistTaps="handled"
      // On a sheet, Android would take scrolling up for closing it.
      nestedScrollEnabled
      refreshControl={
        onRefresh && (
          <RefreshControl
            refreshing={refreshing}
            onRefresh={refresh}
            colors={[palette.primary]}
            tintColor={palette.primary}
          />
        )
      }
    >
      {topic !== undefined && (
        <StartOfStep
          scroller={scroller}
          head={head}
          side={side}
          main={main}
          topic={topic}
          step={step}
          stepBeginsAt={stepBeginsAt}
          stepNeeds={stepNeeds}
        />
      )}
      {overview && (
        <View ref={head} style={styles.part}>
          {overview}
        </View>
      )}
      {notices}
      {aside && (
        <View ref={side} style={styles.part}>
          {aside}
        </View>
      )}
      <View ref={main} style={styles.part}>
        {children}
      </View>
    </SteadyScroll>
  );
}

interface StartOfStepProps extends Pick<DriverScreenProps, "topic" | "step" | "stepBeginsAt" | "stepNeeds"> {
  scroller: RefObject<PageScroller | null>;
  head: RefObject<View | null>;
  side: RefObject<View | null>;
  main: RefObject<View | null>;
}

/** Else the buttons of the next stop would stand where the driver has just closed this one. */
function StartOfStep(props: StartOfStepProps) {
  const { scroller, head, side, main, topic, step, stepBeginsAt, stepNeeds } = props;
  const font = useFont()?.fontFamily;
  const shown = useRef<Pick<StartOfStepProps, "topic" | "step"> & { font?: string }>({});
  // A page below another one can't be scrolled.
  useFocusEffect(
    useCallback(() => {
      const before = shown.current;
      shown.current = { topic, step, font };
      // In a font that comes later, the step's texts take more room.
      const hasOutgrownPage = before.font !== font && scroller.current?.isAtStep();
      if (before.topic === topic && before.step === step && !hasOutgrownPage) return;
      // Who has touched the page chose the topic there, and reads it from its top.
      const fromTop = !step || scroller.current?.isTouched();
      if (before.topic !== topic && fromTop) return scroller.current?.scrollToTop();
      if (stepBeginsAt) return scroller.current?.begin(stepBeginsAt.current);
      // The last part's shadow goes, too.
      const scrollBelow = (end: number) => scroller.current?.begin(main.current, end + spacing.xs, stepNeeds);
      head.current?.measure((_x, y, _width, height) => {
        const end = y + height;
        if (!side.current) return scrollBelow(end);
        side.current.measure((_left, top, _across, more) => {
          const hasNotices = top - end > 2 * spacing.md;
          scrollBelow(hasNotices ? end : top + more);
        });
      });
    }, [scroller, head, side, main, topic, step, font, stepBeginsAt, stepNeeds]),
  );
  return null;
}

const styles = StyleSheet.create({
  /** Keeps a part of the page for itself, however high the footer is. */
  scroller: { flex: 1, minHeight: "25%" },
  /** While the footer asks something. */
  yielding: { flex: 1 },
  body: { gap: spacing.md, padding: spacing.md },
  part: { gap: spacing.md },
  back: {
    minHeight: minTouchTarget,
    alignSelf: "flex-start",
    justifyContent: "center",
    borderRadius: radius.md,
    paddingEnd: spacing.md,
    // Higher than it looks; the page needs the room.
    marginVertical: -spacing.sm,
  },
});
