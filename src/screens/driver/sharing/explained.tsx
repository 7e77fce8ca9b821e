import { type ReactNode } from "react";
import { View } from "react-native";
import { InfoButton, layout } from "../../../ui/kit";

interface ExplainedProps {
  title: string;
  /** Each line is a paragraph. */
  body: string;
  /** A button with which the driver can help himself, shown below the explanation. */
  footer?: ReactNode;
  children: ReactNode;
}

/** A short line or notice, beside a button that opens the full explanation. */
export function Explained({ title, body, footer, children }: ExplainedProps) {
  return (
    <View style={layout.row}>
      <View style={layout.grow}>{children}</View>
      <InfoButton title={title} body={body} footer={footer} />
    </View>
  );
}
