import { type ReactNode } from "react";
import { LoadingScreen } from "../../ui/frame/loading-screen";
import { useAuth } from "../../ui/session/auth-context";
import { androidFieldTab } from "../../ui/session/field-tab";
import { AppFonts } from "../../ui/theme/fonts";
import { WebWorkspace } from "./web-workspace";

/** Lets drivers and sales representatives through, and everybody who has yet to sign in. */
export function FieldWorkspaceGate({ children }: { children: ReactNode }) {
  const { status, session } = useAuth();
  if (status === "loading") return <LoadingScreen />;
  if (status === "signedOut" || androidFieldTab(session?.roles ?? [])) return children;
  return (
    <AppFonts>
      <WebWorkspace />
    </AppFonts>
  );
}
