import { act, render } from "@testing-library/react-native";
import { type ReactElement, type ReactNode, useState } from "react";
import { StyleSheet } from "react-native";
import { SafeAreaProvider } from "react-native-safe-area-context";
import { type ReactTestInstance } from "react-test-renderer";
import { type Core } from "../../core/create";
import { createWholeApp } from "../../core/testing/whole-app";
import { type AppLocale } from "../../i18n/locales";
import { CoreContext } from "../core";
import { DOUBLE_TAP_MS } from "../double-tap";
import { type Auth, AuthContext } from "../session/auth-context";
import { I18nProvider } from "../theme/i18n";
import { ThemeProvider } from "../theme/theme";

export const phoneFrame = {
  frame: { x: 0, y: 0, width: 360, height: 740 },
  insets: { top: 24, left: 0, right: 0, bottom: 16 },
};

const driver: Auth = {
  status: "signedIn",
  session: { mode: "stub", accessToken: "dev:driver", roles: ["driver"], subject: "dev:driver" },
  signInEnded: false,
  signingOut: false,
  failedSignOuts: 0,
  signInWithTokens: async () => undefined,
  signInWithStub: async () => undefined,
  signOut: async () => undefined,
};

/** The providers around everything that drivers see, except the one that knows who is signed in. */
export function AppFrame({ core, children }: { core: Core; children: ReactNode }) {
  const { secure } = core.services;
  return (
    <CoreContext.Provider value={core}>
      <SafeAreaProvider initialMetrics={phoneFrame}>
        <ThemeProvider preferences={secure} driverDefault>
          <I18nProvider preferences={secure} driver>
            {children}
          </I18nProvider>
        </ThemeProvider>
      </SafeAreaProvider>
    </CoreContext.Provider>
  );
}

interface Around {
  locale?: AppLocale;
  /** The app that the element belongs to; without this, the element gets a simulated phone of its own. */
  core?: Core;
}

/** Everything around a part of a page. The driver counts as signed in without a real sign-in. */
export function AppOfDriver({ locale = "en", core: given, children }: Around & { children: ReactNode }) {
  const [core] = useState(() => given ?? startApp(locale));
  return (
    <AppFrame core={core}>
      <AuthContext.Provider value={driver}>{children}</AuthContext.Provider>
    </AppFrame>
  );
}

function startApp(locale: AppLocale): Core {
  const world = createWholeApp();
  world.phone.secure.set("kelto.locale", locale);
  return world.startApp();
}

/** Shows an element as a signed-in driver sees it, in a language. */
export async function renderForDriver(element: ReactElement, around: Around = {}) {
  const inApp = (content: ReactElement) => <AppOfDriver {...around}>{content}</AppOfDriver>;
  const shown = render(inApp(element));
  // Waits until the stored language has been read.
  await act(async () => undefined);
  return { ...shown, update: (next: ReactElement) => shown.rerender(inApp(next)) };
}

/** Waits until something that has just appeared takes touches. */
export const doubleTapTime = () =>
  act(async () => new Promise<void>((resolve) => setTimeout(resolve, DOUBLE_TAP_MS)));

/** How much room the views around an element keep free above and below it. */
export function paddingsAround(element: ReactTestInstance) {
  let [above, below] = [0, 0];
  for (const { props } of viewsAround(element)) {
    const { paddingTop = 0, paddingBottom = 0 } = StyleSheet.flatten(props.style) ?? {};
    above += Number(paddingTop);
    below += Number(paddingBottom);
  }
  return { above, below };
}

/**
 * Whether Android's screen reader says an element when it appears, and not once more whenever it moves: the live region
 * must lie still in a view around it, and React Native may leave out neither.
 */
export function isReadOut(element: ReactTestInstance): boolean {
  const views = viewsAround(element);
  const region = views.findIndex(({ props }) => props["aria-live"]);
  const kept = views.slice(region, region + 2).filter(({ props }) => props.collapsable === false);
  return region >= 0 && kept.length === 2 && !views[region]!.props.style;
}

/** The views that the phone would draw around an element, the innermost first. */
function viewsAround({ parent }: ReactTestInstance): ReactTestInstance[] {
  if (!parent) return [];
  return [...(typeof parent.type === "string" ? [parent] : []), ...viewsAround(parent)];
}
