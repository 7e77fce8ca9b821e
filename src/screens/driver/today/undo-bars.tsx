import { clip } from "@tarvo/domain/clip";
import { useState } from "react";
import { fallBackTo } from "../../../async/ignore";
import { type DriverRuntime } from "../../../driver/runtime";
import { type DriverSnapshot } from "../../../driver/types";
import { type HeldStop } from "../../../driver/undo";
import { customerLabel } from "../../../i18n/display";
import { useBusy } from "../../../ui/busy";
import { useI18n } from "../../../ui/theme/i18n";
import { UndoBar } from "../driver-notices";
import { openDriver } from "../navigation";

/** How long a customer's name may be in a bar, since with longer names the bars would cover a small page. */
const NAME_MAX = 50;

interface UndoBarsProps {
  runtime: Pick<DriverRuntime, "undo">;
  state: DriverSnapshot;
  held: readonly HeldStop[];
  /** Called after "Undo"; `undone` tells whether the closing was taken back in time. */
  onUndo(undone: boolean): void;
}

/**
 * A bar for each stop whose closing can still be taken back. "Undo" opens the stop's form again as it was filled in.
 */
export function UndoBars({ runtime, state, held, onUndo }: UndoBarsProps) {
  const { t, locale } = useI18n();
  const { busy, run } = useBusy();
  const [pressed, setPressed] = useState<string | null>(null);
  const stops = Object.values(state.days).flatMap(({ data }) => data.trips.flatMap((trip) => trip.stops));

  const undo = async (stopId: string) => {
    setPressed(stopId);
    const undone = await runtime.undo(stopId).catch(fallBackTo(null));
    onUndo(undone !== null);
    if (undone) openDriver("handover", { trip: undone.tripId, stop: stopId, mode: undone.kind });
  };
  return held.map((group) => {
    const stop = stops.find(({ id }) => id === group.stopId);
    return (
      <UndoBar
        key={group.stopId}
        held={group}
        now={state.clock}
        customer={shortened(customerLabel(stop, t, locale))}
        busy={busy && group.stopId === pressed}
        onUndo={() => void run(() => undo(group.stopId))}
      />
    );
  });
}

function shortened(name: string): string {
  return name.length > NAME_MAX ? `${clip(name, NAME_MAX).trimEnd()}…` : name;
}
