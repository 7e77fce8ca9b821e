import { useEffect, useState } from "react";
import { type Accessibility } from "../../../device/accessibility";
import { UNDO_MS, undoHoldMs } from "../../../driver/undo";

/**
 * How long the driver can take a closing back; the shortest time until the phone's accessibility settings are known.
 */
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
