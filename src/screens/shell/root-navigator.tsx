import { type NativeStackNavigationOptions, Stack } from "expo-router";
import { View } from "react-native";
import { SafeAreaProvider } from "react-native-safe-area-context";
import { trackingSubject } from "../../tracking";
import { LoadingScreen } from "../../ui/frame/loading-screen";
import { layout, noteTouch } from "../../ui/kit";
import { useAuth } from "../../ui/session/auth-context";
import { useTheme } from "../../ui/theme/theme";
import { SafetyPrompt } from "../driver/safety/safety-prompt";
import { canViewPulse, workspaceTabs } from "./edition";

/**
 * Opens the routes that the session may use. When a user signs in or out, his route closes, and the navigator leads him
 * on to an open one.
 */
export function RootNavigator() {
  const palette = useTheme();
  const { status, session, signInEnded } = useAuth();
  if (status === "loading") return <LoadingScreen />;

  const signedIn = status === "signedIn";
  const roles = session?.roles ?? [];
  const delivers = signedIn && workspaceTabs(roles).includes("deliveries");
  const tracked = signedIn && !signInEnded ? trackingSubject(session) : null;
  return (
    <View onTouchStart={noteTouch} style={layout.grow}>
      {/* Measures the safe area anew, since above the bar that leads back to a crash's question pages end higher. */}
      <SafeAreaProvider>
        <Stack screenOptions={{ headerShown: false, contentStyle: { backgroundColor: palette.background } }}>
          <Stack.Protected guard={!signedIn}>
            <Stack.Screen name="sign-in" />
          </Stack.Protected>
          {/* Open to all, since it sends a signed-out user to the sign-in, which a closed route can't do. */}
          <Stack.Screen name="index" />
          <Stack.Protected guard={signedIn}>
            <Stack.Screen name="workplace-policy" />
            <Stack.Screen name="(tabs)" />
          </Stack.Protected>
          <Stack.Protected guard={delivers}>
            <Stack.Screen name="driver/trip" />
            <Stack.Screen name="driver/load" />
            <Stack.Screen name="driver/handover" options={({ route }) => handoverOptions(route.params)} />
            <Stack.Screen name="driver/finish" />
            <Stack.Screen name="driver/sync" />
            <Stack.Screen name="driver/tracking-notice" />
            <Stack.Screen name="driver/gallery" />
          </Stack.Protected>
          <Stack.Protected guard={signedIn && canViewPulse(roles)}>
            <Stack.Screen name="owner/item" />
          </Stack.Protected>
          <Stack.Screen name="auth" options={{ animation: "none" }} />
          <Stack.Screen name="+not-found" />
        </Stack>
      </SafeAreaProvider>
      {tracked && <SafetyPrompt key={tracked} subject={tracked} />}
    </View>
  );
}

/** The form for a failed delivery opens as a sheet over the trip. */
function handoverOptions(parameters: object | undefined): NativeStackNavigationOptions {
  const failed = (parameters as { mode?: string } | undefined)?.mode === "fail";
  return failed ? { presentation: "formSheet", sheetAllowedDetents: [0.92], sheetGrabberVisible: true } : {};
}
