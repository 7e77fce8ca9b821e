import { type DiagnosticReason } from "@tarvo/domain/delivery/diagnostics";

/** What helps: the location switch, the app's settings, or a new start of tracking. */
export type RecoveryKind = "location" | "app" | "restart";

const KINDS: Partial<Record<DiagnosticReason, RecoveryKind>> = {
  location_disabled: "location",
  approximate_location: "app",
  permission_lost: "app",
  notification_denied: "app",
};

/** What helps when tracking was interrupted for this reason. */
export function recoveryKind(reason: DiagnosticReason | undefined): RecoveryKind {
  return (reason && KINDS[reason]) ?? "restart";
}
