/*
 * Checks how the theme and language providers treat a choice kept on the phone, and what the hooks
 * do without a provider. A fake store holds back its reads until the test releases them, so that a
 * test can act while the first read is still under way. What is shown is then compared with what
 * the store holds.
 */
import { act, render, renderHook } from "@testing-library/react-native";
import { type ReactNode } from "react";
import { I18nProvider, useI18n } from "./i18n";
import { ThemeProvider, useAppearance, useTheme } from "./theme";

/** A key store whose reads end when the test says so. */
function slowStore(stored: Record<string, string>) {
  let release = () => {};
  // The executor runs at once, so `release` is the real resolver before a read can wait for it.
  // Reads share this one promise; writes don't wait for it.
  const read = new Promise<void>((resolve) => (release = resolve));
  const preferences = {
    readSecure: async (name: string) => {
      await read;
      return stored[name] ?? null;
    },
    writeSecure: async (name: string, value: string | null) => {
      stored[name] = value ?? "";
    },
  };
  // Released inside `act`, so that the state changes which follow the read are applied before a
  // test looks at the result.
  return { stored, preferences, finishReading: () => act(async () => release()) };
}

test("a choice made before the stored one was read stays, and the last of several is kept", async () => {
  const { stored, preferences, finishReading } = slowStore({ theme: "light" });
  const { result } = renderHook(useAppearance, {
    wrapper: ({ children }: { children: ReactNode }) => (
      <ThemeProvider preferences={preferences}>{children}</ThemeProvider>
    ),
  });
  // Picked while the read hangs. `choose` marks that a choice was made, so the late answer ends
  // the loading without replacing "oled".
  for (const choice of ["light", "grayscale", "oled"] as const) act(() => result.current.select(choice));
  await finishReading();
  expect([result.current.mode, stored.theme]).toEqual(["oled", "oled"]);
});

test("a driver's language waits for him while somebody else uses the phone", async () => {
  const { stored, preferences, finishReading } = slowStore({ locale: "ur" });
  const seen: string[] = [];
  function Watcher() {
    const { locale, toggleTarget } = useI18n();
    seen.push(`${locale} > ${toggleTarget}`);
    return null;
  }
  const page = (driver: boolean) => (
    <I18nProvider preferences={preferences} driver={driver}>
      <Watcher />
    </I18nProvider>
  );
  const { rerender } = render(page(false));
  await finishReading();
  expect(seen.at(-1)).toBe("ar > en");
  rerender(page(true));
  // Expected straight after the rerender, with no further wait for the store.
  expect(seen.at(-1)).toBe("ur > bn");
  expect(stored.locale).toBe("ur");
});

test("outside their providers the accessors say what is missing", () => {
  jest.spyOn(console, "error").mockImplementation();
  // `useTheme` gets its mode through `useAppearance`, hence that name in the message.
  expect(() => renderHook(useTheme)).toThrow("useAppearance requires ThemeProvider");
  expect(() => renderHook(useI18n)).toThrow("useI18n must be used inside <I18nProvider>");
  jest.restoreAllMocks();
});
