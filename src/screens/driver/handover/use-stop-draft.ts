/*
 * Ties one stop draft to the life of a screen: it opens the draft on mount, redraws on its changes
 * and flushes waiting text on unmount or when the app goes to the background.
 */
import { useEffect, useState, useSyncExternalStore } from "react";
import { type DraftKind } from "../../../driver/drafts";
import { type DriverRuntime } from "../../../driver/runtime";
import { useCore } from "../../../ui/core";
import { createStopDraft, type DraftForm } from "./stop-draft";

/** The form of one stop, as far as the driver has come. The screen of another stop needs its own `key`. */
export function useStopDraft<Kind extends DraftKind>(
  runtime: Pick<DriverRuntime, "drafts">,
  tripId: string,
  stopId: string,
  kind: Kind,
  emptyForm: DraftForm<Kind>,
) {
  const { phone, driver } = useCore();
  // Built once per mount, so later values of the arguments are ignored; without a new `key`,
  // another stop's input would land in this draft.
  const [draft] = useState(() => {
    const { drafts } = runtime;
    const { clock } = phone;
    return createStopDraft({
      tripId,
      stopId,
      kind,
      emptyForm,
      drafts,
      clock,
      removePhoto: driver.photoFiles.remove,
    });
  });
  const state = useSyncExternalStore(draft.subscribe, draft.getState, draft.getState);

  useEffect(() => draft.open(), [draft]);
  useEffect(
    () =>
      phone.appState.onChange((active) => {
        if (!active) draft.flush();
      }),
    [phone, draft],
  );

  // These close over the draft and don't use `this`, so they can be handed out singly.
  const { setForm, addShot, removeShot, setStrokes, clear } = draft;
  return { ...state, setForm, addShot, removeShot, setStrokes, clear };
}
