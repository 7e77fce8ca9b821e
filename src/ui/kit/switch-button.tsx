import { type ComponentProps } from "react";
import { Button } from "./button";
import { TapShield } from "./tap-shield";

/** Its title follows what it switches, and a double tap switches once. */
export function SwitchButton(props: Omit<ComponentProps<typeof Button>, "variant">) {
  return (
    <TapShield topic={props.title}>
      <Button variant="secondary" {...props} />
    </TapShield>
  );
}
