import { type ReactNode } from "react";
import { View } from "react-native";
import { InfoButton, layout } from "../../../ui/kit";

interface ExplainedProps {
  title: string;
  /** Each line is a paragraph. */
  body: string;
  /** What the driver can do about it, shown with the explanation. */
  footer?: ReactNode;
  children: ReactNode;
}

/** A short line or notice with the whole story one tap away. */
export function Explained({ title, body, footer, children }: ExplainedProps) {
  return (
    <View style={layout.row}>
      <View style={layout.grow}>{children}</View>
      <InfoButton title={title} body={body} footer={footer} />
    </View>
  );
}
