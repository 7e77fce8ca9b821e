/*
 * Renders the form with which a driver closes a stop as delivered. Form fields, photos and
 * signature strokes live in one stop draft; the state held here only says whether a stroke is
 * being drawn and whether the reasons for a missing photo are listed. Each render turns the draft
 * into a progress value that steers the cards, the footer and the swipe, so none of them judges
 * completeness itself. Confirming builds a body from that same draft and passes it with the shots
 * to the closing hook. Once the hook reports a status, the closed page replaces the form.
 */
import { type TripDetail, type TripStop } from "@tarvo/domain/delivery/trips";
import { useCallback, useState } from "react";
import { View } from "react-native";
import {
  callList,
  type DeliverForm,
  deliveryBody,
  emptyDeliverForm,
  type HandoverProgress,
  handoverProgress,
  OTHER_RECEIVER,
} from "../../../driver/handover";
import { type Shot } from "../../../driver/photos";
import { type DriverRuntime } from "../../../driver/runtime";
import { isOpenStop } from "../../../driver/trips";
import { customerLabel } from "../../../i18n/display";
import { DriverScreen } from "../../../ui/frame/driver-screen";
import {
  AdaptedText,
  Card,
  InfoButton,
  layout,
  Opened,
  RecordText,
  SwipeConfirm,
  Toggle,
} from "../../../ui/kit";
import { useI18n, useT } from "../../../ui/theme/i18n";
import { CAPTURE_PROBLEMS, useFormCamera } from "../camera/use-camera";
import { ErrorBanner, LocatingLine } from "../driver-notices";
import { type Locate } from "../location/use-locate";
import { goBack } from "../navigation";
import { ClosedStop } from "./closed-stop";
import { DraftNotices } from "./draft-notices";
import { LateReasonField, NoteField } from "./note-field";
import { PhotosCard } from "./photos-card";
import { ReceiverCard } from "./receiver-card";
import { SignatureCard } from "./signature-card";
import { useCloseStop } from "./use-close-stop";
import { useStopDraft } from "./use-stop-draft";

interface DeliverProps {
  runtime: DriverRuntime;
  trip: TripDetail;
  stop: TripStop;
}

/** Records that the goods were handed over: photos, who took them, and a signature, or why not. */
export function Deliver({ runtime, trip, stop }: DeliverProps) {
  const { t, locale } = useI18n();
  const draft = useStopDraft(runtime, trip.id, stop.id, "deliver", emptyDeliverForm(stop));
  const { form, shots, strokes, ready, setForm } = draft;
  // True while the receiver is signing. The screen then stops scrolling, so that a stroke isn't
  // taken for a scroll.
  const [drawing, setDrawing] = useState(false);
  const [photoReasonsListed, setPhotoReasonsListed] = useState(false);
  // Picks and toggles go through here, which passes true to setForm, while typed text calls
  // setForm without it. A new field belongs on the side that matches how it is entered.
  const choose = useCallback((changes: Partial<DeliverForm>) => setForm(changes, true), [setForm]);
  // A photo and a reason for having none exclude each other, so a new shot clears the reason and
  // folds the list. The result of addShot is handed back for the caller to wait on.
  const keepPhoto = (shot: Shot) => {
    choose({ noPhoto: "" });
    setPhotoReasonsListed(false);
    return draft.addShot(shot);
  };
  const closing = useCloseStop({ runtime, trip, stop, clearDraft: draft.clear });
  // A denied camera also opens the list of reasons, which is the way to go on without a photo.
  // Problems share one message with closing, so the latest replaces the one before.
  const camera = useFormCamera(runtime, { form: `${stop.id} deliver`, keep: keepPhoto }, (problem) => {
    if (problem === "denied") setPhotoReasonsListed(true);
    closing.setMessage(CAPTURE_PROBLEMS[problem]);
  });
  // This return has to stay below the hooks, since React needs the same hooks on every render.
  if (closing.closedAs) return <ClosedStop status={closing.closedAs} backLabel={t("driver.back")} />;

  // Looked up on every render, because a draft can name a contact who is no longer on the stop's
  // list.
  const isKnown = callList(stop).some(({ id }) => id === form.who);
  const progress = handoverProgress({ ...form, shots: shots.length, strokes }, isKnown);

  const takePhoto = () => {
    closing.setMessage(null);
    void camera.shoot();
  };
  // The swipe isn't disabled for a stop that is no longer open, so that is checked here, along
  // with a body that can't be built. The photo ids and the shots come from the same render, so the
  // event names exactly the photos that go with it.
  const confirm = async () => {
    const photoClientIds = shots.map(({ clientId }) => clientId);
    const body = deliveryBody({ trip, stop, form, photoClientIds, strokes });
    if (body && ready && isOpenStop(stop)) await closing.close(body, shots);
  };

  return (
    <DriverScreen
      title={t("driver.handover.title")}
      backLabel={t("driver.back")}
      onBack={goBack}
      scrollEnabled={!drawing}
      banner={closing.message && <ErrorBanner message={closing.message} />}
      footer={
        <>
          <FooterLine progress={progress} holdMs={closing.holdMs} gps={closing.gps} />
          <SwipeConfirm
            title={t("driver.handover.submit")}
            swipeLabel={
              progress.complete
                ? t("driver.handover.swipe")
                : t("driver.handover.progress", { done: progress.done })
            }
            // Waits for a photo that is still being stored, since the photo belongs to the delivery.
            disabled={!progress.complete || !ready || camera.busy}
            // Between two strokes of a signature nothing may move.
            keepsRoom={progress.photo !== "todo" && progress.receiver === "done"}
            busy={closing.busy}
            onConfirm={confirm}
          />
        </>
      }
    >
      <RecordText size="lg" weight="700">
        {customerLabel(stop, t, locale)}
      </RecordText>
      <DraftNotices restored={draft.restored} storageOk={draft.storageOk} />
      <PhotosCard
        state={progress.photo}
        shots={shots}
        reason={form.noPhoto}
        listed={photoReasonsListed}
        cameraBusy={camera.busy}
        saving={closing.busy}
        onTake={takePhoto}
        onRemove={(clientId) => void draft.removeShot(clientId)}
        onList={() => setPhotoReasonsListed(true)}
        onReason={(noPhoto) => choose({ noPhoto })}
      />
      <ReceiverCard state={progress.receiver} stop={stop} form={form} onType={setForm} onChoose={choose} />
      {/* The receiver signs after the photo, unless his name has to be typed first. */}
      <Opened topic={shots.length > 0 && form.who !== OTHER_RECEIVER ? "" : null}>
        <SignatureCard
          state={progress.signature}
          strokes={strokes}
          reason={form.noSignature}
          onSign={draft.setStrokes}
          onDrawing={setDrawing}
          onReason={(noSignature) => choose({ noSignature })}
        />
      </Opened>
      <Card>
        <View style={layout.row}>
          <View style={layout.grow}>
            <Toggle
              label={t("driver.handover.partial")}
              value={form.partial}
              onChange={(partial) => choose({ partial })}
            />
          </View>
          <InfoButton title={t("driver.handover.partial")} body={t("driver.sheet.partial.body")} />
        </View>
        <LateReasonField
          stop={stop}
          value={form.lateReason}
          onChangeText={(lateReason) => setForm({ lateReason })}
        />
        <NoteField
          label={t("driver.handover.notes")}
          value={form.notes}
          onChangeText={(notes) => setForm({ notes })}
        />
      </Card>
    </DriverScreen>
  );
}

interface FooterLineProps {
  progress: HandoverProgress;
  holdMs: number;
  gps: Locate;
}

/**
 * The order matters: the position is read after the swipe, when progress is already complete, so
 * the undo note would hide the locating line if it were tested first.
 */
function FooterLine({ progress, holdMs, gps }: FooterLineProps) {
  const t = useT();
  if (gps.locating) return <LocatingLine gps={gps} />;
  // The milliseconds are rounded to whole seconds: a holdMs of 4600 reads as 5.
  if (progress.complete) {
    return (
      <AdaptedText size="sm" tone="muted">
        {t("driver.handover.undoNote", { seconds: Math.round(holdMs / 1000) })}
      </AdaptedText>
    );
  }
  return (
    <AdaptedText size="sm" weight="700">
      {`${t("driver.handover.submit")}: ${t("driver.handover.progress", { done: progress.done })}`}
    </AdaptedText>
  );
}
