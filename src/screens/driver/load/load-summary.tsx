import { type ReactNode } from "react";
import { View } from "react-native";
import { AdaptedText, Card, InfoButton, layout } from "../../../ui/kit";
import { useT } from "../../../ui/theme/i18n";
import { TruckBed, type TruckBedSlot } from "./truck-bed";

interface LoadSummaryProps {
  slots: readonly TruckBedSlot[];
  children?: ReactNode;
}

/** Shows how much is on the truck, and where on its bed the next goods go. */
export function LoadSummary({ slots, children }: LoadSummaryProps) {
  const loaded = slots.filter(({ done }) => done).length;
  return (
    <Card>
      <LoadHeading loaded={loaded} total={slots.length} />
      <TruckBed slots={slots} />
      {children}
    </Card>
  );
}

/** Says how much is on the truck, and the rule by which to load it. */
export function LoadHeading({ loaded, total }: { loaded: number; total: number }) {
  const t = useT();
  return (
    <>
      <AdaptedText heading size="lg" weight="700">
        {t("driver.load.title", { loaded, total })}
      </AdaptedText>
      <View style={layout.row}>
        <AdaptedText tone="primary" weight="700" style={layout.grow}>
          {t("driver.load.rule")}
        </AdaptedText>
        <InfoButton title={t("driver.sheet.loadOrder.title")} body={t("driver.sheet.loadOrder.body")} />
      </View>
    </>
  );
}
