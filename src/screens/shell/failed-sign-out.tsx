import { useState } from "react";
import { BottomSheet } from "../../ui/kit";
import { useAuth } from "../../ui/session/auth-context";
import { useT } from "../../ui/theme/i18n";

/** Says, on whatever page somebody wanted to sign out, that the phone was too full for it. */
export function FailedSignOut() {
  const t = useT();
  const { failedSignOuts } = useAuth();
  const [read, setRead] = useState(0);
  return (
    <BottomSheet
      visible={failedSignOuts > read}
      title={t("signOut")}
      body={t("driver.saveFailed")}
      onClose={() => setRead(failedSignOuts)}
    />
  );
}
