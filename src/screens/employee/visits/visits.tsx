import { View } from "react-native";
import { formatDateTime } from "../../../i18n/translate";
import { identity } from "../../../services/sign-in/identity";
import { Screen } from "../../../ui/frame/screen";
import { Card, layout } from "../../../ui/kit";
import { Button } from "../../../ui/kit/button";
import { TapShield } from "../../../ui/kit/tap-shield";
import { useAuth } from "../../../ui/session/auth-context";
import { useI18n } from "../../../ui/theme/i18n";
import { QuoteFollowUps } from "../quote-follow-ups";
import { useVisits, type VisitPage } from "./use-visits";
import { VisitFormPage } from "./visit-form";
import { VisitPlanPage } from "./visit-plan";
import { VisitPreparationPage } from "./visit-preparation";
import { VisitText } from "./visit-text";

export function TodayScreen() {
  const { session } = useAuth();
  if (!session) return null;
  const { accessToken, roles } = session;
  return <Today key={JSON.stringify([identity(accessToken) ?? accessToken, roles])} token={accessToken} />;
}

function Today({ token }: { token: string }) {
  const page = useVisits(token);
  const { visit, preparation } = page.state;
  // A key each, so that every page begins at its top, and no double tap starts a visit, which can't be undone.
  return (
    <TapShield key={visit ? "visit" : (preparation?.customer.customerNo ?? "plan")} style={layout.grow}>
      <OpenPage {...page} />
    </TapShield>
  );
}

function OpenPage(page: VisitPage) {
  const { t } = useI18n();
  const { visit, preparation } = page.state;
  if (visit) {
    return (
      <Screen title={t("salesman.endVisit")}>
        <DayStatus {...page} />
        <VisitFormPage {...page} visit={visit} />
      </Screen>
    );
  }
  if (preparation) {
    return (
      <Screen title={t("salesman.prep")}>
        <DayStatus {...page} />
        <VisitPreparationPage {...page} preparation={preparation} />
      </Screen>
    );
  }
  return (
    <Screen title={t("salesman.today")}>
      <DayStatus {...page} />
      <QuoteFollowUps rows={page.state.quoteRows} />
      {page.state.quoteRefreshFailed && <VisitText>{t("salesman.quoteRefreshFailed")}</VisitText>}
      <VisitPlanPage {...page} />
    </Screen>
  );
}

/** What waits to be sent, and what the user should know of the last steps. */
function DayStatus({ day, state }: VisitPage) {
  const { locale, t } = useI18n();
  const { pendingCount, lastSync, ready, busy, error } = state;
  return (
    <>
      <Card>
        <View aria-live="polite">
          <VisitText>{ready ? t("sync.pending", { count: pendingCount }) : t("common.loading")}</VisitText>
        </View>
        {ready && (
          <VisitText color="textMuted">
            {lastSync ? t("sync.last", { time: formatDateTime(locale, lastSync) }) : t("sync.never")}
          </VisitText>
        )}
        <Button
          variant="secondary"
          title={t("sync.now")}
          disabled={!ready || busy}
          onPress={() => void day.refresh({ force: true })}
        />
      </Card>
      {error && (
        <VisitText role="alert" color="danger">
          {t(error)}
        </VisitText>
      )}
      {state.cached && <VisitText>{t("salesman.cached")}</VisitText>}
      {state.syncRetry && <VisitText>{t("salesman.syncRetry")}</VisitText>}
      {state.saved && <VisitText color="success">{t("salesman.saved")}</VisitText>}
      {state.draftRestored && <VisitText>{t("salesman.draftRestored")}</VisitText>}
    </>
  );
}
