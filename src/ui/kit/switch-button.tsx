import { type ComponentProps } from "react";
import { Button } from "./button";
import { TapShield } from "./tap-shield";

/**
 * A button that switches something on and off. Its title changes with each switch, so a double tap switches only once.
 */
export function SwitchButton(props: Omit<ComponentProps<typeof Button>, "variant">) {
  return (
    <TapShield topic={props.title}>
      <Button variant="secondary" {...props} />
    </TapShield>
  );
}
