import { useContext } from "react";
import { StyleSheet, View } from "react-native";
import { policyLabels } from "../../../ui/frame/policy-labels";
import { Button } from "../../../ui/kit/button";
import { SwitchButton } from "../../../ui/kit/switch-button";
import { useAuth } from "../../../ui/session/auth-context";
import { useTheme } from "../../../ui/theme/theme";
import { spacing } from "../../../ui/theme/tokens";
import { type PolicyPurpose, policyPurposes, type PolicyState } from "./policy-session";
import { TERMS_VERSION } from "./policy-text";
import { PolicyLanguage, Words } from "./policy-words";

interface PolicyDecisionProps {
  state: PolicyState;
  /** The terms version in force; null for none. */
  version: string | null;
  manage: boolean;
  /** Null for a session that nobody can accept for. */
  accept: (() => void) | null;
  retry(): void;
  choose(choice: { purpose: PolicyPurpose; allowed: boolean }): void;
  goOn(): void;
}

/** What the reader can answer to the terms: accept or sign out, and then the two choices. */
export function PolicyDecision(props: PolicyDecisionProps) {
  const { state, version, accept, retry } = props;
  const { busy, problem, accepted } = state;
  const labels = policyLabels[useContext(PolicyLanguage)];
  if (version === null) return <Words>{labels.draft}</Words>;
  if (version !== TERMS_VERSION) {
    return (
      <>
        <Problem kind="changed" />
        <Decline variant="primary" />
      </>
    );
  }
  return (
    <>
      {busy && <Words>{labels.loading}</Words>}
      {problem && (
        <>
          <Problem kind={problem} />
          <Button title={labels.retry} disabled={busy} onPress={retry} />
        </>
      )}
      {!problem && accepted && <Accepted {...props} />}
      {!problem && !accepted && (
        <>
          <Words>{labels.review}</Words>
          <Button title={labels.accept} disabled={busy || !accept} onPress={() => accept?.()} />
        </>
      )}
      {!accepted && <Decline variant="secondary" />}
    </>
  );
}

function Problem({ kind }: { kind: NonNullable<PolicyState["problem"]> }) {
  const palette = useTheme();
  const labels = policyLabels[useContext(PolicyLanguage)];
  return (
    <Words role="alert" style={[styles.heading, { color: palette.danger }]}>
      {labels[kind]}
    </Words>
  );
}

function Decline({ variant }: { variant: "primary" | "secondary" }) {
  const { signOut } = useAuth();
  const labels = policyLabels[useContext(PolicyLanguage)];
  return <Button variant={variant} title={labels.decline} onPress={() => void signOut()} />;
}

function Accepted({ state, manage, choose, goOn }: PolicyDecisionProps) {
  const labels = policyLabels[useContext(PolicyLanguage)];
  return (
    <>
      <Words>{labels.accepted}</Words>
      {policyPurposes.map((purpose) => (
        <Choice
          key={purpose}
          purpose={purpose}
          allowed={state[purpose]}
          disabled={state.busy}
          change={(allowed) => choose({ purpose, allowed })}
        />
      ))}
      <View aria-live="polite">{state.saved && <Words>{labels.saved}</Words>}</View>
      {!manage && <Button title={labels.continue} onPress={goOn} />}
    </>
  );
}

const texts = {
  workflowMetrics: { title: "optional", body: "purpose", grant: "grant" },
  pilotFeedback: { title: "feedbackTitle", body: "feedbackPurpose", grant: "allowFeedback" },
} as const;

interface ChoiceProps {
  purpose: PolicyPurpose;
  allowed: boolean;
  disabled: boolean;
  change(allowed: boolean): void;
}

function Choice({ purpose, allowed, disabled, change }: ChoiceProps) {
  const palette = useTheme();
  const labels = policyLabels[useContext(PolicyLanguage)];
  const { title, body, grant } = texts[purpose];
  return (
    <View style={[styles.choice, { borderTopColor: palette.border }]}>
      <Words role="heading" style={styles.heading}>
        {labels[title]}
      </Words>
      <Words>{labels[body]}</Words>
      <Words style={{ color: palette.textMuted }}>{allowed ? labels.on : labels.off}</Words>
      <SwitchButton
        title={allowed ? labels.withdraw : labels[grant]}
        disabled={disabled}
        onPress={() => change(!allowed)}
      />
    </View>
  );
}

const styles = StyleSheet.create({
  choice: { gap: spacing.sm, borderTopWidth: StyleSheet.hairlineWidth, paddingTop: spacing.md },
  heading: { fontWeight: "700" },
});
