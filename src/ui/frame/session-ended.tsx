import { LinkButton, NoticeStack } from "../kit";
import { useAuth } from "../session/auth-context";
import { useT } from "../theme/i18n";

/** Tells that nothing leaves the phone until the user has signed in again, which begins with signing out. */
export function SessionEnded() {
  const t = useT();
  const { signOut } = useAuth();
  const action = <LinkButton title={t("signIn.again")} onPress={() => void signOut()} />;
  return <NoticeStack notices={[{ key: "ended", tone: "danger", label: t("signIn.ended"), action }]} />;
}
