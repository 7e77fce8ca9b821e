import { useCountedModal } from "./closed-modals";
import { useFooterRoom } from "./footer-room";
import { LargeButton } from "./large-button";
import { layout } from "./layout";
import { LinkButton } from "./link-button";
import { Question } from "./question";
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
  useFooterRoom();
  useCountedModal(true);
  return (
    <TapShield role="alert" style={layout.stack}>
      <Question>
        <AdaptedText weight="700">{title}</AdaptedText>
        {body !== undefined && (
          <AdaptedText tone="muted" size="sm">
            {body}
          </AdaptedText>
        )}
      </Question>
      <LargeButton title={confirmLabel} onPress={onConfirm} danger={danger} />
      <LinkButton title={cancelLabel} onPress={onCancel} />
    </TapShield>
  );
}
