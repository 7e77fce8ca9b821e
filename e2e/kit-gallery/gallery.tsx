/*
 * Draws one scene of the component kit into the page, with the scene, language and palette taken
 * from the address's hash. The hash is read once, as the module loads, and everything below works
 * from that one reading, so a new hash shows only after a reload. Gallery looks the scene up and
 * wraps it in the providers that the kit expects, filled with fixed objects instead of a running
 * app. The scenes take their words from useSample, which needs I18nProvider around it, and most of
 * their handlers do nothing, so a picture stays as it was drawn.
 */
import { type ReactNode, useState } from "react";
import { AppRegistry, ScrollView, View } from "react-native";
import { SafeAreaProvider } from "react-native-safe-area-context";
import { type Core } from "../../src/core/create";
import { bothCalendars } from "../../src/ui/both-calendars";
import { CoreContext } from "../../src/ui/core";
import { DriverScreen } from "../../src/ui/frame/driver-screen";
import { LoadingScreen } from "../../src/ui/frame/loading-screen";
import { PrivacyContact } from "../../src/ui/frame/privacy";
import { Screen } from "../../src/ui/frame/screen";
import {
  AdaptedText,
  BottomSheet,
  Button,
  Card,
  Choice,
  Confirm,
  EmptyState,
  Field,
  IconChip,
  InfoButton,
  LargeButton,
  layout,
  LinkButton,
  NoteLine,
  Notice,
  NoticeStack,
  SwipeConfirm,
  TitledSections,
  Toggle,
  type Tone,
  ToneChip,
} from "../../src/ui/kit";
import { type Auth, AuthContext } from "../../src/ui/session/auth-context";
import { DirectedView } from "../../src/ui/theme/directed-view";
import { AppFonts } from "../../src/ui/theme/fonts";
import { I18nProvider, useI18n } from "../../src/ui/theme/i18n";
import { ThemeProvider, useTheme } from "../../src/ui/theme/theme";
import { spacing } from "../../src/ui/theme/tokens";

/** One page of the kit: `#scene=controls&locale=ar&theme=oled`. */
const wanted = new URLSearchParams(location.hash.slice(1));
/**
 * Decides only which sample address useSample returns. Translated texts follow I18nProvider, which
 * gets its language through `preferences`.
 */
const locale = wanted.get("locale") ?? "en";

/**
 * Answers a read of any name from the hash, with null for a name that isn't there. Writes are
 * dropped, so a choice made in the gallery doesn't outlast a reload.
 */
const preferences = {
  readSecure: async (name: string) => wanted.get(name),
  writeSecure: async () => undefined,
};

/**
 * Handler for whatever must be pressable without changing the scene.
 */
const nothing = () => undefined;

/**
 * Signed in from the first render, so no scene has to wait for a session. `signInEnded` goes by
 * presence alone: a bare `&ended` turns it on, while `status` stays "signedIn".
 */
const driver: Auth = {
  status: "signedIn",
  session: { mode: "stub", accessToken: "dev:driver", roles: ["driver"], subject: "driver@velmora.example" },
  signInEnded: wanted.has("ended"),
  signingOut: false,
  failedSignOuts: 0,
  // These resolve without touching the object above, so pressing a sign-in or sign-out button
  // leaves the scene signed in.
  signInWithTokens: async () => undefined,
  signInWithStub: async () => undefined,
  signOut: async () => undefined,
};

/** What the kit asks of the running app, which the gallery has not. */
const core = {
  phone: { sensorRangeModule: () => null },
  services: {
    // The calls resolve at once and send nothing over the network. The cast to Core hides missing
    // members from the compiler, so a component that starts to use another service finds undefined
    // here only when it runs.
    accessToken: async () => null,
    apiClient: { getMe: async () => null },
    scopedApi: () => ({ testDriver: async () => true }),
  },
} as unknown as Core;

/**
 * Controls draws a chip and a notice for each entry and uses the tone as React's key, so an entry
 * may occur only once. The type accepts a list that lacks a tone, so a new one must be added by
 * hand to be pictured.
 */
const tones: Tone[] = ["plain", "muted", "primary", "success", "warning", "danger"];

/** Words of the length that real screens have, in the language shown. */
function useSample() {
  // Needs I18nProvider above it, which is why the scenes call this and the module's top level
  // doesn't.
  const { t } = useI18n();
  return {
    short: t("driver.callDispatch"),
    sentence: t("driver.load.waitLoader"),
    address:
      locale === "ar" || locale === "ur"
        ? "شارع العليا 12، الرياض · 3/12 · 08:45"
        : "12 Olaya St, Riyadh · 3/12 · 08:45",
  };
}

/**
 * Frame for scenes whose components bring no screen of their own. It fills the height with the
 * palette's background and scrolls, so a scene may be longer than the phone, though a picture
 * shows just its upper part.
 */
function Page({ children }: { children: ReactNode }) {
  const palette = useTheme();
  return (
    <DirectedView style={{ flex: 1, backgroundColor: palette.background }}>
      <ScrollView contentContainerStyle={{ gap: spacing.md, padding: spacing.md }}>{children}</ScrollView>
    </DirectedView>
  );
}

/**
 * Also the scene shown when the hash names none or an unknown one. Just the danger notice gets the
 * long sentence, so one picture shows a text that may wrap beside an action as well as short ones.
 */
function Controls() {
  const { short, sentence, address } = useSample();
  return (
    <Page>
      <Card tone="primary">
        <AdaptedText heading size="lg" weight="700">
          {short}
        </AdaptedText>
        <AdaptedText>{address}</AdaptedText>
        <View style={layout.wrap}>
          {tones.map((tone) => (
            <ToneChip key={tone} tone={tone}>
              {short}
            </ToneChip>
          ))}
        </View>
      </Card>
      {tones.map((tone) => (
        <Notice key={tone} tone={tone} action={{ label: short, onPress: nothing }}>
          {tone === "danger" ? sentence : short}
        </Notice>
      ))}
      <LargeButton title={short} onPress={nothing} />
    </Page>
  );
}

/**
 * Sets the states of each kind of button next to each other. Long and short titles are mixed on
 * purpose, since a long one has to wrap on a narrow phone.
 */
function Buttons() {
  const { short, sentence } = useSample();
  return (
    <Page>
      <LargeButton title={sentence} onPress={nothing} />
      <LargeButton title={short} onPress={nothing} busy />
      <LargeButton title={short} onPress={nothing} danger />
      <Button title={short} onPress={nothing} hint={sentence} />
      <Button title={short} onPress={nothing} variant="secondary" />
      <Button title={short} onPress={nothing} variant="secondary" disabled />
      <View style={layout.row}>
        <LinkButton title={short} onPress={nothing} />
        <LinkButton title={short} onPress={nothing} tone="danger" disabled />
      </View>
      <SwipeConfirm title={short} swipeLabel={short} onConfirm={nothing} />
      <SwipeConfirm title={short} swipeLabel={sentence} onConfirm={nothing} disabled />
    </Page>
  );
}

/**
 * Keeps real state, unlike most scenes, so the inputs also respond when the gallery is opened by
 * hand.
 */
function Inputs() {
  const { short, sentence } = useSample();
  // Index of the selected choice, 0 or 1. The third choice is disabled and never selected.
  const [chosen, choose] = useState(0);
  // Shared by both toggles, the second showing the opposite, so a picture has one on and one off.
  // Switching the second on calls setOn(false), which switches the first off.
  const [on, setOn] = useState(true);
  // Starts empty so that the first field shows its placeholder. The multiline field below has a
  // fixed value and drops what is typed.
  const [text, setText] = useState("");
  return (
    <Page>
      <View role="radiogroup" style={layout.stack}>
        <Choice label={short} selected={chosen === 0} onPress={() => choose(0)} />
        <Choice label={short} detail={sentence} selected={chosen === 1} onPress={() => choose(1)} />
        <Choice label={short} selected={false} onPress={nothing} disabled />
      </View>
      <Toggle label={sentence} value={on} onChange={setOn} />
      <Toggle label={short} value={!on} onChange={(value) => setOn(!value)} />
      <Field label={short} value={text} onChangeText={setText} placeholder={short} required />
      <Field label={short} value={short} onChangeText={nothing} multiline />
      <Confirm
        title={short}
        body={sentence}
        confirmLabel={short}
        cancelLabel={short}
        onConfirm={nothing}
        onCancel={nothing}
        danger
      />
    </Page>
  );
}

/**
 * Shows a stack that holds a danger and a warning above one that has neither, and notices with a
 * title and body beside some with a label alone. Keys need to be unique only within their stack,
 * so `info` and `success` may occur in both.
 */
function Notices() {
  const { short, sentence } = useSample();
  return (
    <Page>
      <NoticeStack
        notices={[
          { key: "danger", tone: "danger", label: sentence, title: short, body: sentence },
          {
            key: "warning",
            tone: "warning",
            label: short,
            title: short,
            body: sentence,
            action: <LinkButton title={short} onPress={nothing} />,
          },
          { key: "info", tone: "info", label: short },
          { key: "success", tone: "success", label: short },
        ]}
      />
      <NoticeStack
        notices={[
          { key: "info", tone: "info", label: short, title: short, body: sentence },
          { key: "success", tone: "success", label: short },
        ]}
      />
      <View style={layout.wrap}>
        <IconChip icon="check" label={short} title={short} body={sentence} />
        <IconChip icon="check" label={short} />
        <InfoButton title={short} body={sentence} />
      </View>
      <NoteLine label={short} text={sentence} title={short} body={sentence} />
      <TitledSections
        summary={sentence}
        sections={[
          { title: short, body: sentence },
          { title: sentence, body: sentence },
        ]}
      />
      <EmptyState title={short} body={sentence} action={{ title: short, onPress: nothing }} />
    </Page>
  );
}

/**
 * shoot.ts presses this scene's buttons by position, the first for `driver-profile` and the second
 * for `driver-emergency`. A button added ahead of them changes what those two pictures show.
 */
function Driver() {
  // Hides the module's `locale`: the dates follow the language that the provider settled on, not
  // the raw word in the hash.
  const { locale } = useI18n();
  const { short, sentence, address } = useSample();
  // A fixed moment keeps the pictures the same from day to day. 09:00 UTC is 9 March everywhere
  // from UTC-9 to UTC+14, so the machine's time zone hardly matters.
  const { gregorian, hijri } = bothCalendars(new Date("2026-03-09T09:00:00Z"), locale);
  return (
    <DriverScreen
      title={short}
      subtitle={gregorian}
      backLabel={short}
      onBack={nothing}
      titleAccessory={<ToneChip tone="success">3/12</ToneChip>}
      headerAction={{ label: short, onPress: nothing }}
      footer={<LargeButton title={short} onPress={nothing} />}
    >
      <AdaptedText tone="muted">{hijri}</AdaptedText>
      <Card>
        <AdaptedText weight="700">{address}</AdaptedText>
        <AdaptedText>{sentence}</AdaptedText>
      </Card>
      <Card tone="warning">
        <AdaptedText weight="700">{address}</AdaptedText>
        <AdaptedText>{sentence}</AdaptedText>
      </Card>
    </DriverScreen>
  );
}

/**
 * Uses Screen itself instead of Page. Its buttons are pressed by position too, the first for
 * `plain-links` and the second for `plain-appearance`, so their order counts.
 */
function Plain() {
  const { short, sentence } = useSample();
  return (
    <Screen title={short}>
      <AdaptedText>{sentence}</AdaptedText>
      <Button title={short} onPress={nothing} />
      <PrivacyContact />
    </Screen>
  );
}

/**
 * The sheet is open from the start and stays open, as closing it does nothing. `full` in the hash,
 * with or without a value, makes it take the full height.
 */
function Sheet() {
  const { short, sentence } = useSample();
  return (
    <Page>
      <AdaptedText>{sentence}</AdaptedText>
      <BottomSheet
        visible
        title={short}
        body={`${sentence}\n\n${sentence}`}
        onClose={nothing}
        fullHeight={wanted.has("full")}
        actions={<Button title={short} onPress={nothing} />}
      />
    </Page>
  );
}

/**
 * The keys are the words that `scene` may have. They must equal the part before the first hyphen
 * in the names of the shots in shoot.ts.
 */
const scenes: Record<string, () => ReactNode> = {
  controls: Controls,
  buttons: Buttons,
  inputs: Inputs,
  notices: Notices,
  driver: Driver,
  plain: Plain,
  sheet: Sheet,
  loading: LoadingScreen,
};

function Gallery() {
  // Two fallbacks: without `scene` the name is "controls", and a name missing from the table gives
  // Controls as well. A misspelt scene therefore yields a picture of the controls, not an error.
  const Scene = scenes[wanted.get("scene") ?? "controls"] ?? Controls;
  return (
    <SafeAreaProvider>
      <CoreContext.Provider value={core}>
        <AuthContext.Provider value={driver}>
          <ThemeProvider preferences={preferences} driverDefault>
            <I18nProvider preferences={preferences} driver>
              <AppFonts>
                <Scene />
              </AppFonts>
            </I18nProvider>
          </ThemeProvider>
        </AuthContext.Provider>
      </CoreContext.Provider>
    </SafeAreaProvider>
  );
}

// The name must be the same in both calls, since runApplication looks the component up by it.
AppRegistry.registerComponent("gallery", () => Gallery);
// The root element must exist by now, so the page has to load this script after it.
AppRegistry.runApplication("gallery", { rootTag: document.getElementById("root") });
