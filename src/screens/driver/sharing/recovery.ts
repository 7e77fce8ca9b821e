import { type DiagnosticReason } from "@tarvo/domain/delivery/diagnostics";

/** What helps: the location switch, the app's settings, a new start, or the battery settings and a new start. */
export type RecoveryKind = "location" | "app" | "restart" | "battery";

const KINDS: Partial<Record<DiagnosticReason, RecoveryKind>> = {
  location_disabled: "location",
  approximate_location: "app",
  permission_lost: "app",
  notification_denied: "app",
  background_restricted: "battery",
};

/** What helps when tracking was interrupted for this reason. */
export function recoveryKind(reason: DiagnosticReason | undefined): RecoveryKind {
  return (reason && KINDS[reason]) ?? "restart";
}
