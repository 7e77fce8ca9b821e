import { type Role } from "@tarvo/domain/foundation/roles";
import { useState } from "react";
import { T } from "../../ui/kit";
import { Button } from "../../ui/kit/button";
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
      <T size="sm" weight="600">
        {t("signIn.stub.pickRole")}
      </T>
      {signInRoles.map((role) => (
        <Button key={role} variant="secondary" title={t(`role.${role}`)} onPress={() => signIn(role)} />
      ))}
      <T tone="muted" size="xs">
        {t("signIn.stub.hint")}
      </T>
      {failed && (
        <T tone="danger" size="sm">
          {t("signIn.error")}
        </T>
      )}
    </>
  );
}
