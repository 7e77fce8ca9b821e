import { createHash } from "node:crypto";
import { act, cleanupAsync, fireEvent, screen } from "@testing-library/react-native";
import { exchangeCodeAsync } from "expo-auth-session";
import { getLinkingURL } from "expo-linking";
import { openAuthSessionAsync, type WebBrowserAuthSessionResult } from "expo-web-browser";
import { createWholeApp } from "../../core/testing/whole-app";
import { type Phone } from "../../device/phone";
import { renderForDriver } from "../../ui/testing/render";
import { HostedSignIn } from "./hosted-sign-in";

const mockDigest = (text: string) => createHash("sha256").update(text).digest("base64url");
jest.mock("expo-crypto", () => ({
  ...jest.requireActual("expo-crypto"),
  getRandomValues: jest.requireActual("node:crypto").randomFillSync,
  digestStringAsync: async (_: string, text: string) => mockDigest(text),
}));
jest.mock("expo-auth-session", () => ({
  ...jest.requireActual("expo-auth-session"),
  fetchDiscoveryAsync: async () => ({
    authorizationEndpoint: "https://login.example",
    tokenEndpoint: "/token",
  }),
  exchangeCodeAsync: jest.fn(async () => ({ accessToken: "token" })),
}));
jest.mock("expo-linking", () => ({
  createURL: (path: string) => `kelto://${path}`,
  getLinkingURL: jest.fn(),
}));
jest.mock("expo-web-browser", () => ({
  maybeCompleteAuthSession: jest.fn(),
  openAuthSessionAsync: jest.fn(),
}));

const browser = jest.mocked(openAuthSessionAsync);
const exchange = jest.mocked(exchangeCodeAsync);
const sentCodes = () => exchange.mock.calls.map(([{ code }]) => code);

/** The identity service's answer, which Expo knows until the app's process ends. */
function answer(code: string, state: string | null): WebBrowserAuthSessionResult {
  const url = `kelto://auth?code=${code}&state=${state}`;
  jest.mocked(getLinkingURL).mockReturnValue(url);
  return { type: "success", url };
}

/** A phone on which the sign-in page is opened again and again. */
function createPhone(changed = (phone: Phone) => phone) {
  jest.clearAllMocks();
  const { clock, loadApp, phone } = createWholeApp();
  const start = () => loadApp(changed(phone.restart()));
  let core = start();
  const open = async () => {
    await cleanupAsync();
    await renderForDriver(<HostedSignIn />, { core });
    await act(() => clock.advance(100));
  };
  const restart = () => {
    core = start();
    return open();
  };
  /** Returns what the service is asked for. */
  const signIn = async () => {
    fireEvent.press(screen.getByRole("button"));
    await act(() => clock.advance(100));
    return new URL(browser.mock.lastCall![0]).searchParams;
  };
  return { open, restart, signIn };
}

test("a sign-in is finished after Android has ended the app behind the browser, and its code is sent once", async () => {
  const { open, restart, signIn } = createPhone();
  await open();
  browser.mockResolvedValue({ type: "dismiss" } as WebBrowserAuthSessionResult);
  const asked = await signIn();
  answer("foreign", "another state");
  await restart();
  expect(sentCodes()).toEqual([]);
  answer("mine", asked.get("state"));
  await restart();
  expect(sentCodes()).toEqual(["mine"]);
  const proof = exchange.mock.lastCall![0].extraParams!.code_verifier!;
  expect(mockDigest(proof)).toBe(asked.get("code_challenge"));
  await open();
  expect(sentCodes()).toEqual(["mine"]);
});

const refuse = () => Promise.reject(new Error("The key store is broken"));
test.each<[string, (phone: Phone) => Phone]>([
  ["is not sent again after the sign-out", (phone) => phone],
  [
    "is sent though the key store fails",
    (phone) => ({ ...phone, secureStore: { ...phone.secureStore, set: refuse, delete: refuse } }),
  ],
])("the code of an ordinary sign-in %s", async (_, changed) => {
  const { open, signIn } = createPhone(changed);
  await open();
  browser.mockImplementation(async (page) => answer("mine", new URL(page).searchParams.get("state")));
  await signIn();
  await open();
  expect(sentCodes()).toEqual(["mine"]);
});
