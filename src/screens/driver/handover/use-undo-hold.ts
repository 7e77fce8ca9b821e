import { useEffect, useState } from "react";
import { type Accessibility } from "../../../device/accessibility";
import { UNDO_MS, undoHoldMs } from "../../../driver/undo";

/** The undo window for a form: the shortest one until the phone's settings are known. */
export function useUndoHoldMs(accessibility: Accessibility): number {
  const [holdMs, setHoldMs] = useState(UNDO_MS);
  useEffect(() => {
    let shown = true;
    void undoHoldMs(accessibility).then((known) => {
      if (shown) setHoldMs(known);
    });
    return () => {
      shown = false;
    };
  }, [accessibility]);
  return holdMs;
}
