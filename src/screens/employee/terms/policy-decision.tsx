import { type PolicyPurpose, policyPurposes } from "@tarvo/domain/people/policy-records";
import { useContext, useState } from "react";
import { StyleSheet, View } from "react-native";
import { policyLabels } from "../../../ui/frame/policy-labels";
import { Button, Confirm, Spoken, SwitchButton, TapShield } from "../../../ui/kit";
import { useAuth } from "../../../ui/session/auth-context";
import { useT } from "../../../ui/theme/i18n";
import { useTheme } from "../../../ui/theme/theme";
import { spacing } from "../../../ui/theme/tokens";
import { PolicyLanguage, TextInPolicyLanguage } from "./policy-language";
import { type PolicyState } from "./policy-session";
import { TERMS_VERSION } from "./policy-text";

interface PolicyDecisionProps {
  state: PolicyState;
  /** The terms version in force; null for none. */
  version: string | null;
  manage: boolean;
  /** Accepts the terms; null if no user is known who could. */
  accept: (() => void) | null;
  retry(): void;
  choose(choice: { purpose: PolicyPurpose; allowed: boolean }): void;
  goOn(): void;
  /** Scrolls to the decision at the end of the terms. */
  showEnd(): void;
}

/** What the reader can answer to the terms: accept or sign out, and then the two choices. */
export function PolicyDecision(props: PolicyDecisionProps) {
  const { state, version, accept, retry, showEnd } = props;
  const { busy, problem, accepted } = state;
  const labels = policyLabels[useContext(PolicyLanguage)];
  if (version === null) return <TextInPolicyLanguage>{labels.draft}</TextInPolicyLanguage>;
  if (version !== TERMS_VERSION) {
    return (
      <>
        <Problem kind="changed" onLayout={showEnd} />
        <Decline variant="primary" showEnd={showEnd} />
      </>
    );
  }
  return (
    // Ignores a quick second tap, since "I agree" appears where "Try again" was, and the choices where "I agree" was.
    <TapShield topic={[busy, problem, accepted].join()} style={styles.decision}>
      {busy && <TextInPolicyLanguage>{labels.loading}</TextInPolicyLanguage>}
      {problem && (
        <>
          <Problem kind={problem} onLayout={showEnd} />
          <Button title={labels.retry} disabled={busy} onPress={retry} />
        </>
      )}
      {!problem && accepted && <Accepted {...props} />}
      {!problem && !accepted && (
        <>
          <TextInPolicyLanguage>{labels.review}</TextInPolicyLanguage>
          <Button title={labels.accept} disabled={busy || !accept} onPress={() => accept?.()} />
        </>
      )}
      {!accepted && <Decline variant="secondary" showEnd={showEnd} />}
    </TapShield>
  );
}

interface ProblemProps {
  kind: NonNullable<PolicyState["problem"]>;
  onLayout(): void;
}

/**
 * Names a problem. `onLayout` scrolls to the problem, since the button that led to it is at the end of the terms, many
 * screens down.
 */
function Problem({ kind, onLayout }: ProblemProps) {
  const palette = useTheme();
  const labels = policyLabels[useContext(PolicyLanguage)];
  return (
    <Spoken urgent onLayout={onLayout}>
      <TextInPolicyLanguage style={[styles.heading, { color: palette.danger }]}>
        {labels[kind]}
      </TextInPolicyLanguage>
    </Spoken>
  );
}

interface DeclineProps extends Pick<PolicyDecisionProps, "showEnd"> {
  variant: "primary" | "secondary";
}

/** Signs out, but asks first, since a sign-out deletes a visit that may be in progress below the terms. */
function Decline({ variant, showEnd }: DeclineProps) {
  const { signOut } = useAuth();
  const t = useT();
  const [asking, setAsking] = useState(false);
  const labels = policyLabels[useContext(PolicyLanguage)];
  if (!asking) return <Button variant={variant} title={labels.decline} onPress={() => setAsking(true)} />;
  return (
    <View onLayout={showEnd}>
      <Confirm
        danger
        title={t("driver.signOut.title")}
        confirmLabel={t("signOut")}
        cancelLabel={t("driver.signOut.keep")}
        onConfirm={() => void signOut()}
        onCancel={() => setAsking(false)}
      />
    </View>
  );
}

function Accepted({ state, manage, choose, goOn }: PolicyDecisionProps) {
  const labels = policyLabels[useContext(PolicyLanguage)];
  return (
    <>
      <TextInPolicyLanguage>{labels.accepted}</TextInPolicyLanguage>
      {policyPurposes.map((purpose) => (
        <Choice
          key={purpose}
          purpose={purpose}
          allowed={state[purpose]}
          disabled={state.busy}
          change={(allowed) => choose({ purpose, allowed })}
        />
      ))}
      <Spoken>{state.saved && <TextInPolicyLanguage>{labels.saved}</TextInPolicyLanguage>}</Spoken>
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
      <TextInPolicyLanguage role="heading" style={styles.heading}>
        {labels[title]}
      </TextInPolicyLanguage>
      <TextInPolicyLanguage>{labels[body]}</TextInPolicyLanguage>
      <TextInPolicyLanguage style={{ color: palette.textMuted }}>
        {allowed ? labels.on : labels.off}
      </TextInPolicyLanguage>
      <SwitchButton
        title={allowed ? labels.withdraw : labels[grant]}
        disabled={disabled}
        onPress={() => change(!allowed)}
      />
    </View>
  );
}

const styles = StyleSheet.create({
  decision: { gap: spacing.md },
  choice: { gap: spacing.sm, borderTopWidth: StyleSheet.hairlineWidth, paddingTop: spacing.md },
  heading: { fontWeight: "700" },
});
