import { View } from "react-native";
import { Button, Field, layout, Notice, RecordText, SwitchButton, TextAsWritten } from "../../../ui/kit";
import { recordName } from "../../../ui/record-name";
import { useI18n } from "../../../ui/theme/i18n";
import { isComplete, type VisitForm } from "../../../visits/visit-capture";
import { type VisitDayState } from "../../../visits/visit-day";
import { visitTiming } from "../dates";
import { type VisitPage } from "./use-visits";

interface VisitFormProps extends VisitPage {
  visit: NonNullable<VisitDayState["visit"]>;
}

const shortcuts = [
  { inDays: 1, label: "salesman.inOneDay" },
  { inDays: 3, label: "salesman.inThreeDays" },
  { inDays: 7, label: "salesman.inOneWeek" },
] as const;

/** The visit under way and what came of it. */
export function VisitFormPage({ day, state, visit }: VisitFormProps) {
  const { locale, t } = useI18n();
  const { form, busy, ready, now, invalid } = state;
  const { startedAt, accuracyM, noLocationReason } = visit.arrival;
  const field = (name: TextField) => ({
    value: form[name],
    onChangeText: (text: string) => day.edit({ [name]: text }),
    editable: !busy,
  });
  return (
    <>
      <RecordText heading size="lg" weight="700">
        {recordName(visit.customer, locale)}
      </RecordText>
      <TextAsWritten>{t("salesman.visitTiming", visitTiming(startedAt, now))}</TextAsWritten>
      <TextAsWritten tone="muted">
        {noLocationReason
          ? t(`salesman.location.${noLocationReason}`)
          : t("salesman.accuracy", { count: Math.round(accuracyM ?? 0) })}
      </TextAsWritten>
      <Field label={t("salesman.outcome")} maxLength={200} multiline {...field("outcome")} />
      <SwitchButton
        title={t(form.deal ? "salesman.dealYes" : "salesman.dealNo")}
        disabled={busy}
        onPress={() => day.edit({ deal: !form.deal })}
      />
      <Field label={t("salesman.quotation")} maxLength={64} {...field("quotationNo")} />
      <Field label={t("salesman.notes")} maxLength={500} multiline {...field("notes")} />
      <SwitchButton
        title={t(form.noFollowUp ? "salesman.noFollowUpSelected" : "salesman.noFollowUp")}
        disabled={busy}
        onPress={() => day.edit({ noFollowUp: !form.noFollowUp })}
      />
      {!form.noFollowUp && (
        <>
          <Field label={t("salesman.nextAction")} maxLength={200} multiline {...field("nextAction")} />
          <Field
            label={t("salesman.nextDate")}
            maxLength={10}
            keyboardType="phone-pad"
            {...field("nextActionDate")}
          />
          <View style={layout.wrap}>
            {shortcuts.map(({ inDays, label }) => (
              <View key={inDays} style={layout.rest}>
                <Button
                  variant="secondary"
                  title={t(label)}
                  disabled={busy}
                  onPress={() => day.setFollowUp({ inDays })}
                />
              </View>
            ))}
          </View>
        </>
      )}
      {invalid && <Notice tone="danger">{t("salesman.validation")}</Notice>}
      <Button
        title={t("salesman.save")}
        disabled={busy || !ready || !isComplete(form)}
        onPress={() => void day.save()}
      />
    </>
  );
}

type TextField = {
  [Name in keyof VisitForm]: VisitForm[Name] extends string ? Name : never;
}[keyof VisitForm];
