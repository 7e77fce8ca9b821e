import { type SignatureStrokes } from "@tarvo/domain/delivery/signature";
import { NO_PHOTO_REASONS, NO_SIGNATURE_REASONS } from "@tarvo/domain/delivery/vocabulary";
import { useState } from "react";
import { failEvidence, type FailForm, failMissing } from "../../../driver/failure";
import { type DeliverForm, emptyDeliverForm, handoverProgress } from "../../../driver/handover";
import { AdaptedText, Card, Field, LargeButton, LinkButton, SwipeConfirm } from "../../../ui/kit";
import { useT } from "../../../ui/theme/i18n";
import { FailureReasons } from "../handover/failure-reasons";
import { NoteField } from "../handover/note-field";
import { ReasonChoices } from "../handover/reason-choices";
import { SignaturePad } from "../handover/signature-pad";
import { sampleStop } from "./sample-stop";
import { type Scene, type ShowScene } from "./scenes";

interface StopOutcomePreviewProps {
  scene: Scene;
  show: ShowScene;
  origin: Scene;
  onDrawing(drawing: boolean): void;
}

/** The two handover forms to try out: nothing is kept, photographed or sent. */
export function StopOutcomePreview({ scene, ...props }: StopOutcomePreviewProps) {
  const isFailure = scene === "driver.stop.fail" || scene === "driver.failure.pickReason";
  return isFailure ? <FailurePreview {...props} /> : <DeliveryPreview {...props} />;
}

type PreviewProps = Omit<StopOutcomePreviewProps, "scene">;

function PhotoToggle({ taken, onChange }: { taken: boolean; onChange(taken: boolean): void }) {
  const t = useT();
  const title = t(taken ? "driver.handover.removePhoto" : "driver.handover.addPhoto");
  return <LinkButton title={title} onPress={() => onChange(!taken)} />;
}

function FailurePreview({ show, origin }: PreviewProps) {
  const t = useT();
  const [form, setForm] = useState<FailForm>({ reason: "", note: "" });
  const [photo, setPhoto] = useState(false);
  const missing = failMissing(form, Number(photo));
  return (
    <>
      <AdaptedText heading size="lg" weight="700">
        {t("driver.failure.title")}
      </AdaptedText>
      <FailureReasons selected={form.reason} onSelect={(reason) => setForm({ ...form, reason })} />
      {form.reason !== "" && (
        <Card>
          <AdaptedText heading weight="700">
            {t("driver.failure.photo")}
          </AdaptedText>
          <PhotoToggle taken={photo} onChange={setPhoto} />
          <NoteField
            label={t("driver.failure.note")}
            required={failEvidence(form.reason).note === "required"}
            value={form.note}
            onChangeText={(note) => setForm({ ...form, note })}
          />
        </Card>
      )}
      {missing && <AdaptedText tone="muted">{t(`driver.failure.missing.${missing}`)}</AdaptedText>}
      <LargeButton
        title={t("driver.failure.submit")}
        danger
        disabled={missing !== null}
        onPress={() => show("driver.stopStatus.failed")}
      />
      <LinkButton title={t("driver.safety.close")} onPress={() => show(origin)} />
    </>
  );
}

function DeliveryPreview({ show, origin, onDrawing }: PreviewProps) {
  const t = useT();
  const [form, setForm] = useState(() => emptyDeliverForm(sampleStop("arrived")));
  const [photo, setPhoto] = useState(false);
  const [strokes, setStrokes] = useState<SignatureStrokes | null>(null);
  const progress = handoverProgress({ ...form, shots: Number(photo), strokes }, false);
  const change = (changes: Partial<DeliverForm>) => setForm({ ...form, ...changes });
  return (
    <>
      <Card>
        <AdaptedText heading weight="700">
          {t("driver.handover.photos")}
        </AdaptedText>
        <PhotoToggle taken={photo} onChange={setPhoto} />
        {!photo && (
          <ReasonChoices
            title={t("driver.handover.cantPhoto")}
            reasons={NO_PHOTO_REASONS}
            labelOf={(reason) => t(`driver.noPhoto.${reason}`)}
            chosen={form.noPhoto}
            onChoose={(noPhoto) => change({ noPhoto })}
          />
        )}
      </Card>
      <Card>
        <AdaptedText heading weight="700">
          {t("driver.handover.receiver")}
        </AdaptedText>
        <Field
          label={t("driver.handover.receiverName")}
          required
          value={form.otherName}
          onChangeText={(otherName) => change({ otherName })}
          maxLength={120}
        />
      </Card>
      <Card>
        <AdaptedText heading weight="700">
          {t("driver.handover.signature")}
        </AdaptedText>
        <SignaturePad
          label={t("driver.handover.signature")}
          hint={t("driver.handover.signatureHint")}
          status={t(`driver.handover.${progress.signature}`)}
          value={strokes}
          onChange={setStrokes}
          onDrawing={onDrawing}
          disabled={form.noSignature !== ""}
        />
        {strokes?.length ? (
          <LinkButton title={t("driver.handover.clear")} onPress={() => setStrokes(null)} />
        ) : (
          <ReasonChoices
            title={t("driver.handover.cantSign")}
            reasons={NO_SIGNATURE_REASONS}
            labelOf={(reason) => t(`driver.noSignature.${reason}`)}
            chosen={form.noSignature}
            onChoose={(noSignature) => change({ noSignature })}
          />
        )}
      </Card>
      <AdaptedText weight="700">{t("driver.handover.progress", { done: progress.done })}</AdaptedText>
      <SwipeConfirm
        title={t("driver.handover.submit")}
        swipeLabel={t("driver.handover.swipe")}
        disabled={!progress.complete}
        onConfirm={() => show("driver.stopStatus.delivered")}
      />
      <LinkButton title={t("driver.keepWorking")} onPress={() => show(origin)} />
    </>
  );
}
