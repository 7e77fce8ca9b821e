/*
 * Renders the form with which a driver closes a stop as not delivered. The picked reason decides
 * which evidence is needed, and the form with its photo count decides what is still missing. That
 * one value disables the button, words the footer and makes the photo button stand out. Submitting
 * builds a body and hands it with the shots to the same closing hook that a delivery uses. The
 * dispatch actions for the trip are offered on the same sheet.
 */
import { type TripDetail, type TripStop } from "@tarvo/domain/delivery/trips";
import { StyleSheet } from "react-native";
import { failEvidence, type FailForm, failMissing, failureBody } from "../../../driver/failure";
import { FAIL_PHOTOS_MAX } from "../../../driver/photos";
import { type DriverRuntime } from "../../../driver/runtime";
import { isOpenStop } from "../../../driver/trips";
import { type DriverSnapshot } from "../../../driver/types";
import { customerLabel } from "../../../i18n/display";
import { DriverScreen } from "../../../ui/frame/driver-screen";
import { AdaptedText, Button, Card, LargeButton, Opened, RecordText } from "../../../ui/kit";
import { useI18n } from "../../../ui/theme/i18n";
import { PhotoStrip } from "../camera/photo-strip";
import { CAPTURE_PROBLEMS, useFormCamera } from "../camera/use-camera";
import { TripDispatchActions } from "../dispatch/trip-dispatch-actions";
import { ErrorBanner, LocatingLine } from "../driver-notices";
import { goBack } from "../navigation";
import { tripInProgressId } from "../trip/trip-in-progress";
import { ClosedStop } from "./closed-stop";
import { DraftNotices } from "./draft-notices";
import { FailureReasons } from "./failure-reasons";
import { LateReasonField, NoteField } from "./note-field";
import { useCloseStop } from "./use-close-stop";
import { useStopDraft } from "./use-stop-draft";

/**
 * An empty reason means that none is picked yet: no radio is checked and the card for evidence
 * isn't drawn.
 */
const EMPTY_FORM: FailForm = { reason: "", note: "" };

interface FailProps {
  runtime: DriverRuntime;
  /**
   * Read only for the day of the trip's date, which may be absent; the dispatch actions then get
   * undefined.
   */
  state: DriverSnapshot;
  trip: TripDetail;
  stop: TripStop;
}

/** Records why a stop could not be served. */
export function Fail({ runtime, state, trip, stop }: FailProps) {
  const { t, locale } = useI18n();
  const draft = useStopDraft(runtime, trip.id, stop.id, "fail", EMPTY_FORM);
  const { form, shots, ready } = draft;
  const closing = useCloseStop({ runtime, trip, stop, clearDraft: draft.clear });
  // A denied camera has its own message here, because this form has no list of reasons for a
  // missing photo. Shots go straight into the draft, as there is no such reason to clear.
  const camera = useFormCamera(runtime, { form: `${stop.id} fail`, keep: draft.addShot }, (problem) =>
    closing.setMessage(problem === "denied" ? "driver.camera.deniedFail" : CAPTURE_PROBLEMS[problem]),
  );
  const back = t("driver.safety.close");
  // Stands below the hooks, so that their number stays the same when the stop closes.
  if (closing.closedAs) return <ClosedStop status={closing.closedAs} backLabel={back} />;

  // Also asked while the reason is still empty. As the tests show, "Site closed" requires a photo
  // while "Refused" can be sent without one.
  const needed = failEvidence(form.reason);
  // Null once nothing is missing. Otherwise it names the item and ends a translation key: "photo"
  // leads to driver.failure.missing.photo.
  const missing = failMissing(form, shots.length);
  // Only optional evidence is marked; a required item keeps its bare label.
  const labelled = (label: string, need: "required" | "optional") =>
    need === "optional" ? `${label} (${t("driver.failure.optional")})` : label;

  // Clears the last message first, so that an old problem doesn't stand beside a new attempt. A
  // new one arrives through the callback of the camera hook.
  const takePhoto = () => {
    closing.setMessage(null);
    void camera.shoot();
  };
  // Repeats the button's conditions and adds two that the button doesn't know: the body could be
  // built, and the stop is still open. If saving fails, the form stays with its entries and can be
  // submitted again.
  const submit = async () => {
    const body = failureBody({ trip, stop, form });
    if (body && !missing && ready && isOpenStop(stop)) await closing.close(body, shots);
  };

  // While closing is busy, the screen gets no back action and the reasons are disabled, so the
  // choice can't change under a body that is already built. Only required evidence passes its
  // reason as the topic; optional evidence passes null. The button for adding photos goes away
  // when the shots reach FAIL_PHOTOS_MAX.
  return (
    <DriverScreen
      onSheet
      title={t("driver.failure.title")}
      backLabel={back}
      onBack={closing.busy ? undefined : goBack}
      banner={closing.message && <ErrorBanner message={closing.message} />}
      footer={
        <>
          <LocatingLine gps={closing.gps} />
          {!closing.gps.locating && missing && (
            <AdaptedText size="sm" tone="muted">
              {t(`driver.failure.missing.${missing}`)}
            </AdaptedText>
          )}
          <LargeButton
            title={t("driver.failure.submit")}
            danger
            // Waits for a photo that is still being stored, since the photo belongs to the record.
            disabled={missing !== null || !ready || camera.busy}
            busy={closing.busy}
            onPress={() => void submit()}
          />
        </>
      }
    >
      <RecordText size="lg" weight="700">
        {customerLabel(stop, t, locale)}
      </RecordText>
      <DraftNotices restored={draft.restored} storageOk={draft.storageOk} />
      <TripDispatchActions
        subject={runtime.subject}
        trip={tripInProgressId(trip)}
        day={state.days[trip.date]?.data}
      />
      <FailureReasons
        selected={form.reason}
        disabled={closing.busy || !ready}
        onSelect={(reason) => draft.setForm({ reason }, true)}
      />
      {form.reason !== "" && (
        <Card>
          <Opened topic={needed.photo === "required" ? form.reason : null} style={styles.evidence}>
            <AdaptedText heading weight="700">
              {labelled(t("driver.failure.photo"), needed.photo)}
            </AdaptedText>
            <PhotoStrip
              shots={shots}
              onRemove={(clientId) => void draft.removeShot(clientId)}
              disabled={closing.busy}
            />
            {shots.length < FAIL_PHOTOS_MAX && (
              <Button
                title={t(camera.busy ? "driver.camera.working" : "driver.handover.addPhoto")}
                variant={missing === "photo" ? "primary" : "secondary"}
                disabled={camera.busy || closing.busy}
                onPress={takePhoto}
              />
            )}
          </Opened>
          <LateReasonField
            stop={stop}
            value={form.lateReason}
            onChangeText={(lateReason) => draft.setForm({ lateReason })}
          />
          <Opened topic={needed.note === "required" ? form.reason : null}>
            <NoteField
              label={labelled(t("driver.failure.note"), needed.note)}
              required={needed.note === "required"}
              value={form.note}
              onChangeText={(note) => draft.setForm({ note })}
            />
          </Opened>
        </Card>
      )}
    </DriverScreen>
  );
}

const styles = StyleSheet.create({ evidence: { gap: 12 } });
