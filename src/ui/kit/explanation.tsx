import { useState } from "react";
import { BottomSheet, type BottomSheetProps } from "./bottom-sheet";

/** A sheet with an explanation, and the function that opens it. */
export function useExplanation(
  title = "",
  body = "",
  more?: Pick<BottomSheetProps, "actions" | "selectable">,
) {
  const [open, setOpen] = useState(false);
  const close = () => setOpen(false);
  const sheet = open && <BottomSheet {...more} visible title={title} body={body} onClose={close} />;
  return { sheet, show: () => setOpen(true) };
}
