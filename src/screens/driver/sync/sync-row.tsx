import { type ReactNode } from "react";
import { View } from "react-native";
import { type DriverOp } from "../../../driver/types";
import { AdaptedText, Button, Card, layout, RecordText, ToneChip } from "../../../ui/kit";
import { useT } from "../../../ui/theme/i18n";
import { pendingNote, refusalText, syncRowTime, syncRowTitle } from "./row-state";

interface SyncRowProps {
  op: DriverOp;
  customer: string;
}

interface PendingRowProps extends SyncRowProps {
  rejected: readonly DriverOp[];
  clock: number;
}

export function PendingRow({ rejected, clock, ...row }: PendingRowProps) {
  const note = pendingNote(useT(), row.op, { rejected, clock });
  return (
    <Row {...row}>
      {note && (
        <AdaptedText size="sm" tone={note.tone}>
          {note.text}
        </AdaptedText>
      )}
    </Row>
  );
}

interface RefusedRowProps extends SyncRowProps {
  busy: boolean;
  onRetry(): void;
  onDiscard(): void;
}

export function RefusedRow({ busy, onRetry, onDiscard, ...row }: RefusedRowProps) {
  const t = useT();
  return (
    <Row {...row} refused>
      <AdaptedText tone="danger">{refusalText(t, row.op)}</AdaptedText>
      <View style={layout.row}>
        <View style={layout.half}>
          <Button title={t("driver.sync.retry")} disabled={busy} onPress={onRetry} />
        </View>
        <View style={layout.half}>
          <Button title={t("driver.sync.discard")} variant="secondary" disabled={busy} onPress={onDiscard} />
        </View>
      </View>
    </Row>
  );
}

function Row({
  op,
  customer,
  refused = false,
  children,
}: SyncRowProps & { refused?: boolean; children: ReactNode }) {
  const t = useT();
  return (
    <Card tone={refused ? "danger" : undefined}>
      <View style={layout.wrap}>
        <AdaptedText weight="700">{syncRowTitle(t, op)}</AdaptedText>
        <ToneChip tone={refused ? "danger" : "muted"}>{syncRowTime(op)}</ToneChip>
      </View>
      <RecordText tone="muted">{customer}</RecordText>
      {children}
    </Card>
  );
}
