import { type ComponentRef, useEffect, useRef } from "react";
import { View } from "react-native";
import { accessibility } from "../../device/accessibility";
import { useCountedModal } from "./closed-modals";
import { useFooterRoom } from "./footer-room";
import { LargeButton } from "./large-button";
import { layout } from "./layout";
import { LinkButton } from "./link-button";
import { TapShield } from "./tap-shield";
import { AdaptedText } from "./text";

interface ConfirmProps {
  title: string;
  body?: string;
  confirmLabel: string;
  cancelLabel: string;
  onConfirm(): void;
  onCancel(): void;
  danger?: boolean;
}

/** Asks whether to do something, in place of the button that does it, and moves the screen reader to the question. */
export function Confirm({
  title,
  body,
  confirmLabel,
  cancelLabel,
  onConfirm,
  onCancel,
  danger = false,
}: ConfirmProps) {
  const question = useRef<ComponentRef<typeof View>>(null);
  useEffect(() => accessibility.focusOn(question.current), []);
  useFooterRoom();
  useCountedModal(true);
  return (
    <TapShield role="alert" style={layout.stack}>
      <View ref={question} accessible>
        <AdaptedText weight="700">{title}</AdaptedText>
        {body !== undefined && (
          <AdaptedText tone="muted" size="sm">
            {body}
          </AdaptedText>
        )}
      </View>
      <LargeButton title={confirmLabel} onPress={onConfirm} danger={danger} />
      <LinkButton title={cancelLabel} onPress={onCancel} />
    </TapShield>
  );
}
