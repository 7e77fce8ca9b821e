import { type ReactNode, useRef, useState } from "react";
import { Pressable, RefreshControl, StyleSheet } from "react-native";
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
import { DriverHeaderBand } from "./driver-header-band";
import { EmergencyPanel } from "./emergency-panel";
import { Footer } from "./footer";
import { PageAndBanner } from "./page-and-banner";
import { PageFrame } from "./page-frame";
import { ProfilePanel } from "./profile-panel";

interface DriverScreenProps {
  title?: string;
  subtitle?: string;
  /** Called by the back link; without this function there is no such link. */
  onBack?(): void;
  backLabel?: string;
  /** Content at the end of the title's row. */
  titleAccessory?: ReactNode;
  /** An action in the profile panel, which closes before the action begins. */
  headerAction?: { label: string; onPress(): void };
  children?: ReactNode;
  /** Messages between the body and the footer. */
  banner?: ReactNode;
  /** The buttons below the body, hidden while the keyboard is open to make room for what is typed. */
  footer?: ReactNode;
  /**
   * Called when the driver pulls the body down; the spinner stays until the promise settles. Must report its failures
   * itself.
   */
  onRefresh?(): unknown;
  scrollEnabled?: boolean;
  bottomInset?: boolean;
  /** Whether the screen is a sheet over another screen. */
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
  const [questions, setQuestions] = useState(0);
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
      <PageAndBanner banner={banner} style={questions > 0 ? styles.yielding : styles.whole}>
        <Body scrollEnabled={scrollEnabled} onRefresh={onRefresh}>
          {children}
        </Body>
      </PageAndBanner>
      {footer && (
        <FooterRoom value={setQuestions}>
          <Footer hidden={typing}>{footer}</Footer>
        </FooterRoom>
      )}
      {panel === "profile" && <ProfilePanel close={close} headerAction={headerAction} />}
      {panel === "emergency" && <EmergencyPanel close={close} />}
    </PageFrame>
  );
}

/** Which panel is open. The countdown after a possible crash closes the panel for good. */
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

type BodyProps = Pick<DriverScreenProps, "children" | "onRefresh" | "scrollEnabled">;

function Body({ children, onRefresh, ...props }: BodyProps) {
  const palette = useTheme();
  const { busy: refreshing, run } = useBusy();
  const page = useRef<SteadyPage>(null);
  const refresh = () => {
    // Lets the page move, since a driver who pulls it down wants to see what is new.
    page.current?.release();
    // A failure needs no message here, since the screen says what went wrong.
    void run(async () => onRefresh?.()).catch(ignore);
  };
  return (
    <SteadyScroll
      ref={page}
      {...props}
      contentContainerStyle={styles.body}
      keyboardShouldPersistTaps="handled"
      // Without this, Android would take scrolling up on a sheet for closing the sheet.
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
  /** The body and its messages keep a part of the screen, however high the footer is. */
  whole: { flex: 1, minHeight: "25%" },
  /** While the footer asks something, it may take their room. */
  yielding: { flex: 1 },
  body: { gap: spacing.md, padding: spacing.md },
  back: {
    minHeight: minTouchTarget,
    alignSelf: "flex-start",
    justifyContent: "center",
    borderRadius: radius.md,
    paddingEnd: spacing.md,
    // The link is higher than it looks, so it overlaps the space around it, which the page needs.
    marginVertical: -spacing.sm,
  },
});
