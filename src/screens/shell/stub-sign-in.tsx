import { type Role } from "@tarvo/domain/foundation/roles";
import { useState } from "react";
import { AdaptedText, Button } from "../../ui/kit";
import { useAuth } from "../../ui/session/auth-context";
import { useT } from "../../ui/theme/i18n";
import { signInRoles } from "./edition";

/** Development only: a role instead of an account. */
export function StubSignIn() {
  const t = useT();
  const { signInWithStub } = useAuth();
  const [failed, setFailed] = useState(false);
  const signIn = (role: Role) => {
    setFailed(false);
    signInWithStub(role).catch(() => setFailed(true));
  };
  return (
    <>
      <AdaptedText size="sm" weight="600">
        {t("signIn.stub.pickRole")}
      </AdaptedText>
      {signInRoles.map((role) => (
        <Button key={role} variant="secondary" title={t(`role.${role}`)} onPress={() => signIn(role)} />
      ))}
      <AdaptedText tone="muted" size="xs">
        {t("signIn.stub.hint")}
      </AdaptedText>
      {failed && (
        <AdaptedText tone="danger" size="sm">
          {t("signIn.error")}
        </AdaptedText>
      )}
    </>
  );
}
