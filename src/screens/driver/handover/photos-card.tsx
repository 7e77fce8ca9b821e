/*
 * Draws the part of the delivery form that collects photos, or a reason for having none. It holds
 * no state: the shots, the reason and the open list come from the parent, and every tap goes back
 * to it. The reasons, or the link that opens them, show only while there are no shots, and the
 * camera button goes once the maximum is reached.
 */
import { NO_PHOTO_REASONS, POD_PHOTOS_PER_STOP } from "@tarvo/domain/delivery/vocabulary";
import { type DeliverForm, type HandoverProgress } from "../../../driver/handover";
import { type Shot } from "../../../driver/photos";
import { Button, InfoButton, LinkButton } from "../../../ui/kit";
import { useT } from "../../../ui/theme/i18n";
import { PhotoStrip } from "../camera/photo-strip";
import { HandoverCard } from "./handover-card";
import { ReasonChoices } from "./reason-choices";

interface PhotosCardProps {
  state: HandoverProgress["photo"];
  shots: readonly Shot[];
  reason: DeliverForm["noPhoto"];
  /** Whether the reasons for having no photo are listed. */
  listed: boolean;
  /**
   * Disables the camera button and changes its label, while photos in the strip can still be
   * removed.
   */
  cameraBusy: boolean;
  saving: boolean;
  onTake(): void;
  onRemove(clientId: string): void;
  /**
   * Asks the parent to set `listed`. A chosen reason keeps the list open even without it.
   */
  onList(): void;
  /**
   * Gets "" when the driver taps the chosen reason again, which clears it.
   */
  onReason(reason: DeliverForm["noPhoto"]): void;
}

export function PhotosCard(props: PhotosCardProps) {
  const { state, shots, reason, listed, cameraBusy, saving, onTake, onRemove, onList, onReason } = props;
  const t = useT();
  const max = POD_PHOTOS_PER_STOP;
  const count = t("driver.handover.photoCount", { count: shots.length, max });
  const hint = t("driver.handover.photoHint", { max });
  return (
    <HandoverCard
      title={t("driver.handover.photos")}
      state={state}
      info={<InfoButton title={t("driver.sheet.photoTips.title")} body={hint} />}
    >
      <PhotoStrip shots={shots} onRemove={onRemove} disabled={saving} />
      {shots.length < max && (
        <Button
          title={cameraBusy ? t("driver.camera.working") : `${t("driver.handover.addPhoto")} · ${count}`}
          variant={shots.length === 0 ? "primary" : "secondary"}
          disabled={cameraBusy || saving}
          onPress={onTake}
        />
      )}
      {shots.length === 0 &&
        (listed || reason ? (
          <ReasonChoices
            title={t("driver.handover.cantPhoto")}
            reasons={NO_PHOTO_REASONS}
            labelOf={(one) => t(`driver.noPhoto.${one}`)}
            chosen={reason}
            onChoose={onReason}
          />
        ) : (
          <LinkButton title={t("driver.handover.cantPhoto")} onPress={onList} />
        ))}
    </HandoverCard>
  );
}
