/*
 * Shows the reason for the wait, if there is one, and a button that unfolds a short report form.
 * The form's kind and item live here, while sending and the busy flag come from `steps`. A report
 * needs an item that isn't blank.
 */
import { useState } from "react";
import { View } from "react-native";
import { Button, Card, Choice, Field, layout, Notice, Opened } from "../../../ui/kit";
import { useT } from "../../../ui/theme/i18n";
import { type Departure } from "./departure";
import { type LoadDifference, type LoadSteps } from "./use-load-steps";

interface DepartureCardProps extends Pick<Departure, "waitsFor"> {
  steps: Pick<LoadSteps, "busy" | "report">;
}

/** Says what the departure waits for, and lets the driver report that the truck and its loading sheet differ. */
export function DepartureCard({ waitsFor, steps }: DepartureCardProps) {
  const t = useT();
  const [open, setOpen] = useState(false);
  // Starts on a valid choice, so the item is the one thing the driver must fill in. The kind
  // outlasts a sent report: after "extra", the form opens on "extra" again.
  const [kind, setKind] = useState<LoadDifference["kind"]>("missing");
  const [item, setItem] = useState("");

  const report = async () => {
    // A falsy result leaves the form open with its text, so the driver can try again without
    // retyping.
    if (!(await steps.report({ kind, item }))) return;
    setOpen(false);
    setItem("");
  };
  return (
    <Card>
      {waitsFor && <Notice>{t(waitsFor)}</Notice>}
      <Button title={t("driver.load.report")} variant="secondary" onPress={() => setOpen(!open)} />
      {open && (
        <Opened style={layout.stack}>
          <View role="radiogroup" aria-label={t("driver.load.report")} style={layout.stack}>
            {(["missing", "extra"] as const).map((one) => (
              <Choice
                key={one}
                label={t(`driver.load.${one}`)}
                selected={kind === one}
                onPress={() => setKind(one)}
              />
            ))}
          </View>
          <Field label={t("driver.load.item")} value={item} onChangeText={setItem} maxLength={300} />
          <Button
            title={t("driver.load.report")}
            disabled={steps.busy || item.trim() === ""}
            onPress={() => void report()}
          />
        </Opened>
      )}
    </Card>
  );
}
