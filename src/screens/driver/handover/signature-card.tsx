/*
 * Takes the receiver's signature, or a reason why there is none. Strokes and reason belong to the
 * parent's form; only whether the list of reasons was opened is kept here. A signature hides the
 * reasons and offers to clear it, while a reason without a signature switches the pad off until
 * the reason is withdrawn.
 */
import { type SignatureStrokes } from "@tarvo/domain/delivery/signature";
import { NO_SIGNATURE_REASONS } from "@tarvo/domain/delivery/vocabulary";
import { useState } from "react";
import { type DeliverForm, type HandoverProgress } from "../../../driver/handover";
import { LinkButton } from "../../../ui/kit";
import { useT } from "../../../ui/theme/i18n";
import { HandoverCard } from "./handover-card";
import { ReasonChoices } from "./reason-choices";
import { SignaturePad } from "./signature-pad";

interface SignatureCardProps {
  state: HandoverProgress["signature"];
  strokes: SignatureStrokes | null;
  reason: DeliverForm["noSignature"];
  onSign(strokes: SignatureStrokes | null): void;
  onDrawing(drawing: boolean): void;
  onReason(reason: DeliverForm["noSignature"]): void;
}

export function SignatureCard({ state, strokes, reason, onSign, onDrawing, onReason }: SignatureCardProps) {
  const t = useT();
  // Matters only before a reason is chosen, since a form that already has one shows the list
  // anyway.
  const [listed, setListed] = useState(false);
  // Null and an empty list of strokes both count as unsigned.
  const signed = Boolean(strokes?.length);
  const title = t("driver.handover.signature");
  // Both steps are needed: the list stays open as long as either `listed` or a reason is set, and
  // the reason also keeps the pad disabled.
  const willSign = () => {
    setListed(false);
    onReason("");
  };
  return (
    <HandoverCard title={title} state={state}>
      <SignaturePad
        label={title}
        hint={t("driver.handover.signatureHint")}
        status={t(`driver.handover.${state}`)}
        value={strokes}
        onChange={onSign}
        onDrawing={onDrawing}
        disabled={reason !== "" && !signed}
      />
      {signed ? (
        <LinkButton title={t("driver.handover.clear")} onPress={() => onSign(null)} />
      ) : listed || reason ? (
        <>
          <ReasonChoices
            title={t("driver.handover.cantSign")}
            reasons={NO_SIGNATURE_REASONS}
            labelOf={(one) => t(`driver.noSignature.${one}`)}
            chosen={reason}
            onChoose={onReason}
          />
          {reason !== "" && <LinkButton title={t("driver.handover.willSign")} onPress={willSign} />}
        </>
      ) : (
        <LinkButton title={t("driver.handover.cantSign")} onPress={() => setListed(true)} />
      )}
    </HandoverCard>
  );
}
