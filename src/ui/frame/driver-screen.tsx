import { type ReactNode, useRef, useState } from "react";
import { Pressable, RefreshControl, StyleSheet, type ViewProps } from "react-native";
import { ignore } from "../../async/ignore";
import { useBusy } from "../busy";
import { useKeyboardOpen } from "../keyboard-open";
import {
  AdaptedText,
  FooterRoom,
  type SteadyPage,
  SteadyScroll,
  useAdaptText,
  useCrashCountdownActive,
} from "../kit";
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

type BodyProps = Pick<DriverScreenProps, "children" | "onRefresh" | "scrollEnabled"> &
  Pick<ViewProps, "style">;

function Body({ children, onRefresh, ...props }: BodyProps) {
  const palette = useTheme();
  const { busy: refreshing, run } = useBusy();
  const page = useRef<SteadyPage>(null);
  const refresh = () => {
    // Who pulls the page wants to see what comes.
    page.current?.release();
    // The screen says what went wrong.
    void run(async () => onRefresh?.()).catch(ignore);
  };
  return (
    <SteadyScroll
      ref={page}
      {...props}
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
      {children}
    </SteadyScroll>
  );
}

const styles = StyleSheet.create({
  /** Keeps a part of the page for itself, however high the footer is. */
  scroller: { flex: 1, minHeight: "25%" },
  /** While the footer asks something. */
  yielding: { flex: 1 },
  body: { gap: spacing.md, padding: spacing.md },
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
