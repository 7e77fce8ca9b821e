import { type ReactNode } from "react";
import { useAuth } from "../../ui/auth-context";
import { androidFieldTab } from "../../ui/field-tab";
import { AppFonts } from "../../ui/fonts";
import { LoadingScreen } from "../../ui/loading-screen";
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
