import { formatDateTime } from "../../../i18n/translate";
import { identity } from "../../../services/sign-in/identity";
import { Screen } from "../../../ui/frame/screen";
import { Card, layout, NoticeStack, Spoken, TapShield, TextAsWritten } from "../../../ui/kit";
import { useAuth } from "../../../ui/session/auth-context";
import { useI18n } from "../../../ui/theme/i18n";
import { QuoteFollowUps } from "../quote-follow-ups";
import { LoadingButton } from "./loading-button";
import { TextsBesideButton } from "./texts-beside-button";
import { useVisits, type VisitPage } from "./use-visits";
import { VisitFormPage } from "./visit-form";
import { VisitPlanPage } from "./visit-plan";
import { VisitPreparationPage } from "./visit-preparation";

export function TodayScreen() {
  const { session } = useAuth();
  if (!session) return null;
  const { accessToken, roles } = session;
  return <Today key={JSON.stringify([identity(accessToken) ?? accessToken, roles])} token={accessToken} />;
}

function Today({ token }: { token: string }) {
  const page = useVisits(token);
  const { visit, preparation } = page.state;
  // Each page has a key of its own, so that it begins at its top and the second half of a double tap can't start a
  // visit.
  return (
    <TapShield key={visit ? "visit" : (preparation?.customer.customerNo ?? "plan")} style={layout.grow}>
      <OpenPage {...page} />
    </TapShield>
  );
}

function OpenPage(page: VisitPage) {
  const { t } = useI18n();
  const { signInEnded } = useAuth();
  const { ready, busy, visit, preparation, pendingCount, error, cached } = page.state;
  // Once the session has ended, that is why the page shows a saved copy, and `Screen` says so already.
  const isSaid = signInEnded && cached && error === "salesman.connectionError";
  const banner = error && !isSaid && (
    <NoticeStack key="error" notices={[{ key: error, tone: "danger", label: t(error) }]} />
  );
  // A sign-out deletes the saved plan, and without a network nobody can sign in again. Until the phone's storage is open,
  // nobody knows whether there is a visit in progress.
  const asksToSignOut = !ready || busy || visit !== null || pendingCount > 0 || cached || error !== null;
  const waiting = pendingCount > 0 ? t("driver.signOut.pending", { count: pendingCount }) : undefined;
  // Whoever signs out to renew an ended session goes on with the visit.
  const signOutWarning = visit && !signInEnded ? t("driver.signOut.visit") : waiting;
  const frame = { asksToSignOut, signOutWarning, banner };
  if (visit) {
    return (
      <Screen {...frame} title={t("salesman.endVisit")}>
        <DayStatus {...page} />
        <VisitFormPage {...page} visit={visit} />
      </Screen>
    );
  }
  if (preparation) {
    return (
      <Screen {...frame} title={t("salesman.prep")}>
        <DayStatus {...page} />
        <VisitPreparationPage {...page} preparation={preparation} />
      </Screen>
    );
  }
  return (
    <Screen {...frame} title={t("salesman.today")}>
      <DayStatus {...page} />
      <QuoteFollowUps rows={page.state.quoteRows} />
      {page.state.quoteRefreshFailed && <TextAsWritten>{t("salesman.quoteRefreshFailed")}</TextAsWritten>}
      <VisitPlanPage {...page} />
    </Screen>
  );
}

/** What waits to be sent, and what the user should know of the last steps. */
function DayStatus({ day, state }: VisitPage) {
  const { locale, t } = useI18n();
  const { signInEnded } = useAuth();
  const { pendingCount, lastSync, ready, busy } = state;
  return (
    <>
      <Card>
        <TextsBesideButton
          button={
            <LoadingButton
              variant="secondary"
              title={t("sync.now")}
              disabled={!ready || busy}
              onPress={() => day.refresh({ force: true })}
            />
          }
        >
          <Spoken>
            <TextAsWritten>
              {ready ? t("sync.pending", { count: pendingCount }) : t("common.loading")}
            </TextAsWritten>
          </Spoken>
          {ready && (
            <TextAsWritten tone="muted">
              {lastSync ? t("sync.last", { time: formatDateTime(locale, lastSync) }) : t("sync.never")}
            </TextAsWritten>
          )}
        </TextsBesideButton>
      </Card>
      {/* A visit that is being written is no copy of anything. */}
      {state.cached && !state.visit && <TextAsWritten>{t("salesman.cached")}</TextAsWritten>}
      {/* In an ended session nothing is sent before the next sign-in. */}
      {state.syncRetry && !signInEnded && <TextAsWritten>{t("salesman.syncRetry")}</TextAsWritten>}
      {state.saved && (
        <Spoken>
          <TextAsWritten tone="success">{t("salesman.saved")}</TextAsWritten>
        </Spoken>
      )}
      {state.draftRestored && <TextAsWritten>{t("salesman.draftRestored")}</TextAsWritten>}
    </>
  );
}
