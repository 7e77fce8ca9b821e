/*
 * Lets the driver say who takes the goods, by a tap on a contact or by a typed name and role. The
 * answers live in the parent's form: each tap or letter goes out as a partial change, and the card
 * shows it once the form comes back. The fields for another receiver appear only while `who` is
 * `OTHER_RECEIVER`, and the list of contacts is drawn apart from them.
 */
import { type TripStop } from "@tarvo/domain/delivery/trips";
import { CONTACT_ROLES } from "@tarvo/domain/delivery/vocabulary";
import { memo } from "react";
import { View } from "react-native";
import { callList, type DeliverForm, type HandoverProgress, OTHER_RECEIVER } from "../../../driver/handover";
import { driverRecordName } from "../../../i18n/display";
import { written } from "../../../i18n/written";
import { AdaptedText, Choice, Field, layout, Toggle } from "../../../ui/kit";
import { useI18n, useT } from "../../../ui/theme/i18n";
import { roleLabel } from "../stop/stop-view";
import { HandoverCard } from "./handover-card";

const NAME_MAX = 80;

interface ReceiverCardProps {
  state: HandoverProgress["receiver"];
  stop: TripStop;
  form: DeliverForm;
  /**
   * Gets only the field that changed, so the parent has to merge it into the form. Letters of the
   * name come here; taps on a choice or the toggle go to `onChoose`.
   */
  onType(changes: Partial<DeliverForm>): void;
  onChoose(changes: Partial<DeliverForm>): void;
}

/** Asks who takes the goods: one of the stop's contacts, or anybody else by name. */
export function ReceiverCard({ state, stop, form, onType, onChoose }: ReceiverCardProps) {
  const t = useT();
  return (
    <HandoverCard title={t("driver.handover.receiver")} state={state}>
      <Receivers stop={stop} who={form.who} onChoose={onChoose} />
      {form.who === OTHER_RECEIVER && (
        <OtherReceiver form={form} canSave={stop.site !== null} onType={onType} onChoose={onChoose} />
      )}
    </HandoverCard>
  );
}

interface ReceiversProps extends Pick<ReceiverCardProps, "stop" | "onChoose"> {
  /**
   * Just this one field, not the whole form, whose identity would change with each letter and
   * defeat the memo. The memo also needs `stop` and `onChoose` to stay the same between draws.
   */
  who: DeliverForm["who"];
}

/**
 * The contacts to choose from. There may be thirty, so a letter typed elsewhere in the form doesn't draw them again.
 */
const Receivers = memo(function Receivers({ stop, who, onChoose }: ReceiversProps) {
  const { t, locale } = useI18n();
  return (
    <View role="radiogroup" aria-label={t("driver.handover.receiver")} style={layout.stack}>
      {callList(stop).map((contact) => {
        // For a contact who can't sign, the second entry is falsy and is filtered out below, so no
        // separator is left dangling after the role.
        const details = [roleLabel(t, contact.role), contact.canSign && t("driver.stop.signs")];
        return (
          <Choice
            key={contact.id}
            label={written(driverRecordName(contact, locale))}
            detail={details.filter(Boolean).join(" · ")}
            selected={who === contact.id}
            onPress={() => onChoose({ who: contact.id })}
          />
        );
      })}
      <Choice
        label={t("driver.handover.other")}
        selected={who === OTHER_RECEIVER}
        onPress={() => onChoose({ who: OTHER_RECEIVER })}
      />
    </View>
  );
});

interface OtherReceiverProps extends Pick<ReceiverCardProps, "form" | "onType" | "onChoose"> {
  /**
   * False for a stop without a site, which leaves out the toggle for saving the receiver.
   */
  canSave: boolean;
}

/**
 * Disappears as soon as a contact is chosen. It keeps nothing itself, so on return it shows
 * whatever name and role the form still holds.
 */
function OtherReceiver({ form, canSave, onType, onChoose }: OtherReceiverProps) {
  const t = useT();
  const roleTitle = t("driver.handover.receiverRole");
  return (
    <>
      <Field
        label={t("driver.handover.receiverName")}
        required
        value={form.otherName}
        onChangeText={(otherName) => onType({ otherName })}
        maxLength={NAME_MAX}
        autoComplete="off"
        autoCorrect={false}
        autoCapitalize="words"
        returnKeyType="done"
      />
      <View role="radiogroup" aria-label={roleTitle} style={layout.stack}>
        <AdaptedText size="sm" weight="600">
          {roleTitle}
        </AdaptedText>
        {CONTACT_ROLES.map((role) => (
          <Choice
            key={role}
            label={t(`driver.role.${role}`)}
            selected={form.otherRole === role}
            onPress={() => onChoose({ otherRole: role })}
          />
        ))}
      </View>
      {canSave && (
        <Toggle
          label={t("driver.handover.saveReceiver")}
          value={form.saveOther}
          onChange={(saveOther) => onChoose({ saveOther })}
        />
      )}
    </>
  );
}
