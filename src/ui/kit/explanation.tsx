import { type ReactNode, useState } from "react";
import { BottomSheet } from "./bottom-sheet";

/** An explanation one tap away: the sheet, and what opens it. */
export function useExplanation(title = "", body = "", actions?: ReactNode) {
  const [open, setOpen] = useState(false);
  const close = () => setOpen(false);
  const sheet = open && <BottomSheet visible title={title} body={body} actions={actions} onClose={close} />;
  return { sheet, show: () => setOpen(true) };
}
