import { type ComponentProps } from "react";
import { useBusy } from "../../../ui/busy";
import { Button } from "../../../ui/kit";
import { useT } from "../../../ui/theme/i18n";

interface LoadingButtonProps extends Omit<ComponentProps<typeof Button>, "onPress"> {
  /** Must report its failures itself. */
  onPress(): Promise<void>;
}

/** A button that says "Loading" until the answer is there, since a silent network may take half a minute. */
export function LoadingButton({ onPress, ...props }: LoadingButtonProps) {
  const t = useT();
  const { busy, run } = useBusy();
  // Without a label of its own, so that the button is read out by its title.
  const loading = busy && { title: t("common.loading"), accessibilityLabel: undefined, disabled: true };
  return <Button {...props} {...loading} onPress={() => void run(onPress)} />;
}
