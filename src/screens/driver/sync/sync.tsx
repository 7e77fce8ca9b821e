import { useState } from "react";
import { ignore } from "../../../async/ignore";
import { type DriverDays, type DriverOp } from "../../../driver/types";
import { customerLabel } from "../../../i18n/display";
import { type AppLocale } from "../../../i18n/locales";
import { formatDateTime, type Translate } from "../../../i18n/translate";
import { useBusy } from "../../../ui/busy";
import { useCore } from "../../../ui/core";
import { DriverScreen } from "../../../ui/frame/driver-screen";
import { AdaptedText, Card, Confirm, LargeButton, Notice, NoticeStack } from "../../../ui/kit";
import { useAuth } from "../../../ui/session/auth-context";
import { useI18n, useT } from "../../../ui/theme/i18n";
import { useSyncNotices } from "../driver-notices";
import { DriverRoute, type DriverRouteValues } from "../driver-route";
import { firstRows } from "../first-rows";
import { goBack } from "../navigation";
import { usePendingSafety } from "../use-driving-safety";
import { canReportSent, nothingWaitingText, pendingSafetyText } from "./queue-text";
import { syncRowDate, syncRowStopId, syncRowTitle } from "./row-state";
import { PendingRow, RefusedRow } from "./sync-row";

const ROWS_SHOWN = 30;

/** Lists what the phone still has to send, and lets the driver retry or discard what the server refused. */
export function SyncScreen() {
  return <DriverRoute>{(values) => <Sync {...values} />}</DriverRoute>;
}

function Sync({ runtime, state }: Pick<DriverRouteValues, "runtime" | "state">) {
  const { t, locale } = useI18n();
  const { signOut } = useAuth();
  const { tracking } = useCore();
  const { busy, run } = useBusy();
  const [discarding, setDiscarding] = useState<DriverOp | null>(null);
  const { pending, rejected, clock } = state;
  const notices = useSyncNotices({ state, savedAt: null, onSignIn: () => void signOut() });
  const customers = customersOf(state.days, t, locale);
  /** The customer, or the date where none is known: the phone keeps stops for three days, refused steps for longer. */
  const customerOf = (op: DriverOp) => customers.get(syncRowStopId(op) ?? "") ?? syncRowDate(op, locale);

  const syncNow = () =>
    Promise.allSettled([runtime.refresh(true), tracking.flushDrivingSafety(runtime.subject)]);
  /** Changes the queue. A failure needs no message, since the lists show whether the change worked. */
  const change = (action: () => Promise<void>) => void run(action).catch(ignore);
  const discard = ({ id }: DriverOp) => {
    setDiscarding(null);
    change(() => runtime.discard(id));
  };

  return (
    <DriverScreen
      title={t("driver.sync.title")}
      backLabel={t("driver.back")}
      onBack={goBack}
      onRefresh={syncNow}
      footer={
        discarding ? (
          <DiscardConfirm
            op={discarding}
            customer={customerOf(discarding)}
            onDiscard={() => discard(discarding)}
            onKeep={() => setDiscarding(null)}
          />
        ) : (
          <LargeButton
            title={t("sync.now")}
            busy={state.syncing || state.refreshing}
            onPress={() => void syncNow()}
          />
        )
      }
    >
      <NoticeStack notices={notices} />
      <SyncSummary runtime={runtime} state={state} />
      {rejected.length > 0 && (
        <>
          <ListHeading>{t("driver.sync.rejected")}</ListHeading>
          <Notice tone="danger">{t("driver.sync.rejectedHint")}</Notice>
          {firstRows(rejected, ROWS_SHOWN).shown.map((op) => (
            <RefusedRow
              key={op.id}
              op={op}
              customer={customerOf(op)}
              busy={busy}
              onRetry={() => change(() => runtime.retry(op.id))}
              onDiscard={() => setDiscarding(op)}
            />
          ))}
          <MoreRows rows={rejected} />
        </>
      )}
      {pending.length > 0 && (
        <>
          <ListHeading>{t("driver.sync.pending")}</ListHeading>
          {firstRows(pending, ROWS_SHOWN).shown.map((op) => (
            <PendingRow key={op.id} op={op} customer={customerOf(op)} rejected={rejected} clock={clock} />
          ))}
          <MoreRows rows={pending} />
        </>
      )}
    </DriverScreen>
  );
}

function SyncSummary({ runtime, state }: Pick<DriverRouteValues, "runtime" | "state">) {
  const { t, locale } = useI18n();
  const pendingSafety = usePendingSafety(runtime.subject);
  const safety = pendingSafetyText(t, pendingSafety);
  const { pending, lastSyncAt } = state;
  return (
    <Card>
      <AdaptedText weight="700">
        {pending.length > 0
          ? t("driver.sync.waitingCount", { count: pending.length })
          : nothingWaitingText(t, canReportSent(state), pendingSafety)}
      </AdaptedText>
      {safety !== null && <AdaptedText>{safety}</AdaptedText>}
      <AdaptedText size="sm" tone="muted">
        {lastSyncAt ? t("sync.last", { time: formatDateTime(locale, lastSyncAt) }) : t("sync.never")}
      </AdaptedText>
    </Card>
  );
}

interface DiscardConfirmProps {
  op: DriverOp;
  customer: string;
  onDiscard(): void;
  onKeep(): void;
}

function DiscardConfirm({ op, customer, onDiscard, onKeep }: DiscardConfirmProps) {
  const t = useT();
  const what = `${syncRowTitle(t, op)} · ${customer}`;
  return (
    <Confirm
      title={t("driver.sync.discardTitle")}
      body={t(op.kind === "photo" ? "driver.sync.discardPhoto" : "driver.sync.discardStep", { what })}
      confirmLabel={t("driver.sync.discard")}
      cancelLabel={t("driver.sync.keep")}
      danger
      onConfirm={onDiscard}
      onCancel={onKeep}
    />
  );
}

function ListHeading({ children }: { children: string }) {
  return (
    <AdaptedText heading size="lg" weight="700">
      {children}
    </AdaptedText>
  );
}

function MoreRows({ rows }: { rows: readonly DriverOp[] }) {
  const t = useT();
  const { more } = firstRows(rows, ROWS_SHOWN);
  return more > 0 && <AdaptedText tone="muted">{t("driver.sync.more", { count: more })}</AdaptedText>;
}

function customersOf(days: DriverDays, t: Translate, locale: AppLocale): ReadonlyMap<string, string> {
  const stops = Object.values(days).flatMap(({ data }) => data.trips.flatMap((trip) => trip.stops));
  return new Map(stops.map((stop) => [stop.id, customerLabel(stop, t, locale)]));
}
