import { displayDistrict } from "@tarvo/domain/foundation/names";
import { type VisitPlanItem } from "@tarvo/domain/sales/visits/visit-plan";
import { memo } from "react";
import { saudiToday } from "../../../i18n/display";
import { sharedLocale } from "../../../i18n/locales";
import { dotted } from "../../../i18n/written";
import { Card, Chip } from "../../../ui/kit";
import { Button } from "../../../ui/kit/button";
import { itemName } from "../../../ui/theme/format";
import { useI18n } from "../../../ui/theme/i18n";
import { planDate } from "../dates";
import { type VisitPage } from "./use-visits";
import { VisitText } from "./visit-text";

/** Whom to visit on this day. */
export function VisitPlanPage({ day, state }: VisitPage) {
  const { locale, t } = useI18n();
  const { plan, now } = state;
  const disabled = !state.ready || state.busy;
  const { total = 0, overdue, followUp, neverVisited: never } = plan?.counts ?? {};
  const items = plan?.items ?? [];
  return (
    <>
      <VisitText heading>{planDate(plan?.date ?? saudiToday(now), locale)}</VisitText>
      <VisitText>
        {plan ? t("salesman.counts", { total, overdue, followUp, never }) : t("common.loading")}
      </VisitText>
      <Button
        variant="secondary"
        title={t("salesman.refresh")}
        disabled={disabled}
        onPress={() => void day.refresh()}
      />
      {total > items.length && <VisitText>{t("salesman.showing", { shown: items.length, total })}</VisitText>}
      {plan && items.length === 0 && <VisitText>{t("salesman.empty")}</VisitText>}
      {items.map((item) => (
        <PlanItem key={item.customerNo} item={item} disabled={disabled} day={day} />
      ))}
    </>
  );
}

interface PlanItemProps extends Pick<VisitPage, "day"> {
  item: VisitPlanItem;
  disabled: boolean;
}

/** Most of what changes on the page leaves the customers as they are. */
const PlanItem = memo(function PlanItem({ item, disabled, day }: PlanItemProps) {
  const { locale, t } = useI18n();
  const { customerNo, reason, overdueDays, nextAction, dueDate } = item;
  const prepare = () => void day.openCustomer(customerNo);
  const district = displayDistrict(item, sharedLocale(locale)) || t("salesman.unknown");
  return (
    <Card>
      <VisitText heading>{itemName(item, locale)}</VisitText>
      <VisitText color="textMuted">{dotted(district, t(`salesman.reason.${reason}`))}</VisitText>
      {overdueDays > 0 && <Chip tone="danger">{t("salesman.overdue", { count: overdueDays })}</Chip>}
      {nextAction && nextAction !== "none" && <VisitText>{dotted(nextAction, dueDate)}</VisitText>}
      <Button variant="secondary" title={t("salesman.prepare")} disabled={disabled} onPress={prepare} />
    </Card>
  );
});
