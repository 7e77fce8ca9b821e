import { type ReactNode } from "react";
import { View } from "react-native";
import { type HandoverProgress } from "../../../driver/handover";
import { AdaptedText, Card, layout, ToneChip } from "../../../ui/kit";
import { useT } from "../../../ui/theme/i18n";

type ItemState = HandoverProgress["photo"];

const TONES = { todo: "muted", done: "success", waived: "primary" } as const;

interface HandoverCardProps {
  title: string;
  state: ItemState;
  /** A button beside the title that explains the card. */
  info?: ReactNode;
  children: ReactNode;
}

/** A card for the photos, the receiver or the signature, which says whether the driver has seen to them. */
export function HandoverCard({ title, state, info, children }: HandoverCardProps) {
  const t = useT();
  return (
    <Card>
      <View style={layout.wrap}>
        <AdaptedText heading weight="700" style={layout.rest}>
          {title}
        </AdaptedText>
        {info}
        <ToneChip tone={TONES[state]}>{t(`driver.handover.${state}`)}</ToneChip>
      </View>
      {children}
    </Card>
  );
}
