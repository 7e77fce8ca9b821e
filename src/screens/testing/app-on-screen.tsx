import { act } from "@testing-library/react-native";
import { router, Stack } from "expo-router";
import { renderRouter } from "expo-router/testing-library";
import { type ReactElement } from "react";
import { ScrollView, Text, View } from "react-native";
import { type Person } from "../../../standin/people";
import { createWholeApp } from "../../core/testing/whole-app";
import { type Phone } from "../../device/phone";
import { AuthProvider } from "../../ui/session/auth";
import { AppFrame } from "../../ui/testing/render";
import { useDriver } from "../driver/use-driver";

/** How far both clocks move in turn: so little that neither runs ahead of what the other one sets off. */
const STEP_MS = 50;

// React's test renderer gives nothing a place, but a page measures where its step begins.
for (const { prototype } of [View, ScrollView]) {
  Object.assign(prototype, { getBoundingClientRect: () => ({ top: 0, bottom: 0 }) });
}

interface Opening {
  params?: Record<string, string>;
  /** Changes the phone for this start, such as by a fault. */
  changed?: (phone: Phone) => Phone;
}

/**
 * The whole app in one person's hands, of which a test opens one page at a time: over a simulated phone, with the
 * stand-in platform behind its network.
 */
export function createAppOnScreen(person: Person, options?: Parameters<typeof createWholeApp>[0]) {
  const world = createWholeApp(options);
  const { clock, phone } = world;
  let isSignedIn = false;
  let close = () => {};

  /** Lets time go by on the phone and on its screen, since each has a clock of its own. */
  async function pass(ms: number): Promise<void> {
    for (let left = ms; left > 0; left -= STEP_MS) {
      await act(async () => {
        await clock.advance(Math.min(left, STEP_MS));
        await jest.advanceTimersByTimeAsync(Math.min(left, STEP_MS));
      });
    }
  }

  /** Starts the app anew and opens a page over its home page. */
  async function open(Page: () => ReactElement | null, { params, changed = (same) => same }: Opening = {}) {
    close();
    const core = world.loadApp(changed(phone.restart()));
    core.session.start();
    if (!isSignedIn) await world.signIn(core, person);
    isSignedIn = true;
    const screen = renderRouter(
      {
        _layout: () => (
          <AppFrame core={core}>
            <AuthProvider>
              <Stack />
            </AuthProvider>
          </AppFrame>
        ),
        index: person.role === "driver" ? DriversHome : Home,
        page: Page,
        "[...other]": () => <Text>Another page</Text>,
      },
      { initialUrl: "/" },
    );
    // Unmounted before the next start, since a later cleanup would also take the next router away.
    close = screen.unmount;
    await pass(500);
    act(() => router.push({ pathname: "/page", params }));
    await pass(500);
    return { core, getPathname: screen.getPathname };
  }

  return { ...world, open, pass };
}

const Home = () => <Text>Home</Text>;

/** Keeps the driver's day going, as the real one does. */
function DriversHome() {
  useDriver();
  return <Home />;
}
