/*
 * Lays out the day's plan: its date beside a refresh button, a line of counts, and a card for each
 * customer in `plan.items`. What is shown comes from `state`, and each tap goes back through
 * `day`, which refreshes the plan or opens the pressed customer. While the state isn't ready or is
 * busy, one `disabled` flag holds back the buttons of the page and of its cards alike.
 */
import { displayDistrict } from "@tarvo/domain/foundation/names";
import { type ComponentProps, memo } from "react";
import { sharedLocale } from "../../../i18n/locales";
import { saudiToday } from "../../../i18n/saudi-time";
import { dotted } from "../../../i18n/written";
import { Card, RecordText, TextAsWritten, ToneChip, useStartOfStep } from "../../../ui/kit";
import { recordName } from "../../../ui/record-name";
import { useI18n } from "../../../ui/theme/i18n";
import { type PlannedVisit } from "../../../visits/plan-answer";
import { planDate } from "../dates";
import { LoadingButton } from "./loading-button";
import { TextsBesideButton } from "./texts-beside-button";
import { type VisitPage } from "./use-visits";

/** Whom to visit on this day. */
export function VisitPlanPage({ day, state }: VisitPage) {
  const { locale, t } = useI18n();
  const { plan, now, openedFromPlan, pendingCustomers } = state;
  // Only the card of the customer opened from the plan gets this ref. The other cards get
  // undefined.
  const lastOpened = useStartOfStep("plan", openedFromPlan ?? undefined);
  const disabled = !state.ready || state.busy;
  // Without a plan `total` is 0 and the other counts are undefined, so the text for an empty plan
  // also asks for `plan`. Otherwise it would appear while the plan is still loading.
  const { total = 0, overdue, followUp, neverVisited: never } = plan?.counts ?? {};
  // The platform may count more customers than it lists: with a total of 40 and 25 items, the page
  // adds that 25 of 40 are shown.
  const items = plan?.items ?? [];
  return (
    <>
      <TextsBesideButton
        button={
          <LoadingButton
            variant="secondary"
            title={t("salesman.refresh")}
            disabled={disabled}
            onPress={() => day.refresh()}
          />
        }
      >
        <TextAsWritten heading size="lg" weight="700">
          {planDate(plan?.date ?? saudiToday(now), locale)}
        </TextAsWritten>
      </TextsBesideButton>
      <TextAsWritten>
        {plan ? t("salesman.counts", { total, overdue, followUp, never }) : t("common.loading")}
      </TextAsWritten>
      {total > items.length && (
        <TextAsWritten>{t("salesman.showing", { shown: items.length, total })}</TextAsWritten>
      )}
      {plan && total === 0 && <TextAsWritten>{t("salesman.empty")}</TextAsWritten>}
      {items.map((item) => (
        <PlanItem
          key={item.customerNo}
          ref={item.customerNo === openedFromPlan ? lastOpened : undefined}
          item={item}
          isPending={pendingCustomers.includes(item.customerNo)}
          disabled={disabled}
          day={day}
        />
      ))}
    </>
  );
}

/**
 * The memo compares these props one by one, so `day`, `item` and `ref` must keep their identity
 * between renders for a card to be skipped.
 */
interface PlanItemProps extends Pick<VisitPage, "day">, Pick<ComponentProps<typeof Card>, "ref"> {
  item: PlannedVisit;
  /** Whether a visit to this customer waits to be sent. */
  isPending: boolean;
  disabled: boolean;
}

/** One customer of the plan. Memoised, since most changes on the page leave the customers as they are. */
const PlanItem = memo(function PlanItem({ ref, item, isPending, disabled, day }: PlanItemProps) {
  const { locale, t } = useI18n();
  // A waiting visit hides the overdue chip: with `overdueDays` at 3 and `isPending` true, only the
  // pending chip appears.
  const { customerNo, reason, overdueDays, nextAction, dueDate } = item;
  const name = recordName(item, locale);
  // `||` also replaces an empty district, which `??` would let through as a blank.
  const district = displayDistrict(item, sharedLocale(locale)) || t("salesman.unknown");
  return (
    <Card ref={ref}>
      <RecordText heading size="lg" weight="700">
        {name}
      </RecordText>
      <TextAsWritten tone="muted">{dotted(district, reason && t(`salesman.reason.${reason}`))}</TextAsWritten>
      {isPending && <ToneChip>{t("driver.sync.pending")}</ToneChip>}
      {overdueDays > 0 && !isPending && (
        <ToneChip tone="danger">{t("salesman.overdue", { count: overdueDays })}</ToneChip>
      )}
      {nextAction && nextAction !== "none" && <TextAsWritten>{dotted(nextAction, dueDate)}</TextAsWritten>}
      <LoadingButton
        variant="secondary"
        title={t("salesman.prepare")}
        accessibilityLabel={`${t("salesman.prepare")}: ${name}`}
        disabled={disabled}
        onPress={() => day.openCustomer(customerNo)}
      />
    </Card>
  );
});
