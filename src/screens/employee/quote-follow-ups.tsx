import { type QuoteReminder } from "@tarvo/domain/people/work-tasks";
import { useState } from "react";
import { Linking } from "react-native";
import { config } from "../../config";
import { workspaceUrl } from "../../ui/frame/workspace-url";
import { AdaptedText, Button, Card, Notice } from "../../ui/kit";
import { useI18n } from "../../ui/theme/i18n";
import { planDate } from "./dates";
import { followUpLink } from "./follow-up-link";

/** The quotations to follow up; each opens in the sales workspace where there is one. */
export function QuoteFollowUps({ rows }: { rows: readonly QuoteReminder[] }) {
  const { locale, t } = useI18n();
  const [failed, setFailed] = useState(false);
  if (rows.length === 0) return null;

  const workspace = workspaceUrl("sales", config.apiBaseUrl, config.webUrl);
  const open = (link: string) => {
    setFailed(false);
    Linking.openURL(link).catch(() => setFailed(true));
  };
  return (
    <Card>
      <AdaptedText heading weight="700">
        {t("salesman.quoteFollowUps")}
      </AdaptedText>
      {rows.map((row) => {
        const { source, id, number, nextFollowUp, overdue } = row;
        const due = { number, date: planDate(nextFollowUp, locale) };
        const title = t(overdue ? "salesman.overdueQuote" : "salesman.dueQuote", due);
        const link = followUpLink(workspace, row);
        const key = `${source} ${id}`;
        if (!link) return <AdaptedText key={key}>{title}</AdaptedText>;
        return <Button key={key} variant="secondary" title={title} onPress={() => open(link)} />;
      })}
      {failed && <Notice tone="danger">{t("workspace.failed")}</Notice>}
    </Card>
  );
}
