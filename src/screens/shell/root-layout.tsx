import { type ReactNode } from "react";
import { SafeAreaProvider } from "react-native-safe-area-context";
import { core } from "../../core";
import { CoreContext, useCore } from "../../ui/core";
import { AuthProvider } from "../../ui/session/auth";
import { useAuth } from "../../ui/session/auth-context";
import { androidFieldTab } from "../../ui/session/field-tab";
import { AppFonts } from "../../ui/theme/fonts";
import { I18nProvider } from "../../ui/theme/i18n";
import { ThemeProvider } from "../../ui/theme/theme";
import { NativePolicyGate } from "../employee/terms/policy-gate";
import { FailedSignOut } from "./failed-sign-out";
import { FieldWorkspaceGate } from "./field-workspace-gate";
import { RootNavigator } from "./root-navigator";
import { SyncProvider } from "./sync-provider";

export function RootLayout() {
  return (
    <CoreContext.Provider value={core}>
      <SafeAreaProvider>
        <AuthProvider>
          <WorkspaceLanguage>
            <FieldWorkspaceGate>
              <NativePolicyGate>
                <SyncProvider>
                  <AppFonts>
                    <RootNavigator />
                  </AppFonts>
                </SyncProvider>
              </NativePolicyGate>
            </FieldWorkspaceGate>
            <FailedSignOut />
          </WorkspaceLanguage>
        </AuthProvider>
      </SafeAreaProvider>
    </CoreContext.Provider>
  );
}

/** Drivers have four languages and a light screen unless they choose otherwise. */
function WorkspaceLanguage({ children }: { children: ReactNode }) {
  const { secure } = useCore().services;
  const { status, session } = useAuth();
  const driver = status === "signedIn" && androidFieldTab(session?.roles ?? []) === "deliveries";
  return (
    <ThemeProvider preferences={secure} driverDefault={driver}>
      <I18nProvider preferences={secure} driver={driver}>
        {children}
      </I18nProvider>
    </ThemeProvider>
  );
}
