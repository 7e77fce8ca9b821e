/*
 * Asks the driver to confirm his sign-out and warns him if steps or photos are still pending.
 */
import { waiting } from "../../../driver/days";
import { type DriverOp } from "../../../driver/types";
import { Confirm } from "../../../ui/kit";
import { useT } from "../../../ui/theme/i18n";

interface SignOutConfirmProps {
  pending: readonly DriverOp[];
  onConfirm(): void;
  onCancel(): void;
}

export function SignOutConfirm({ pending, onConfirm, onCancel }: SignOutConfirmProps) {
  const t = useT();
  // Steps and photos make one number: 2 steps and 1 photo warn of 3. With nothing waiting the
  // dialog has no body.
  const { steps, photos } = waiting(pending);
  const count = steps + photos;
  return (
    <Confirm
      danger
      title={t("driver.signOut.title")}
      body={count > 0 ? t("driver.signOut.pending", { count }) : undefined}
      confirmLabel={t("signOut")}
      cancelLabel={t("driver.signOut.keep")}
      onConfirm={onConfirm}
      onCancel={onCancel}
    />
  );
}
