import { type SignatureStrokes } from "@tarvo/domain/delivery/signature";
import { type Clock } from "../../../async/clock";
import { ignore } from "../../../async/ignore";
import { createState } from "../../../async/state";
import { DRAFT_TEXT_DELAY_MS, type DraftKind, type StopDraft } from "../../../driver/drafts";
import { type FailForm } from "../../../driver/failure";
import { type DeliverForm } from "../../../driver/handover";
import { type Shot } from "../../../driver/photos";
import { type DriverRuntime } from "../../../driver/runtime";

export type DraftForm<Kind extends DraftKind> = { deliver: DeliverForm; fail: FailForm }[Kind];

export interface StopDraftState<Kind extends DraftKind> {
  form: DraftForm<Kind>;
  shots: readonly Shot[];
  strokes: SignatureStrokes | null;
  /** Whether the form holds what the driver entered on an earlier visit. */
  restored: boolean;
  /** False once a draft could not be read or written: nothing more is kept. */
  storageOk: boolean;
  /** Whether the phone has been searched for an earlier draft. */
  ready: boolean;
}

interface StopDraftOptions<Kind extends DraftKind> {
  tripId: string;
  stopId: string;
  kind: Kind;
  emptyForm: DraftForm<Kind>;
  drafts: DriverRuntime["drafts"];
  removePhoto: (uri: string) => Promise<void>;
  clock: Clock;
}

/** The half-filled form of one stop, kept on the phone as the driver goes. */
export function createStopDraft<Kind extends DraftKind>(options: StopDraftOptions<Kind>) {
  const { tripId, stopId, kind, drafts, removePhoto, clock } = options;
  const {
    getState,
    subscribe,
    change: show,
  } = createState<StopDraftState<Kind>>({
    form: options.emptyForm,
    shots: [],
    strokes: null,
    restored: false,
    storageOk: true,
    ready: false,
  });
  let restoring: Promise<void> | null = null;
  let touched = false;
  let cleared = false;
  /**
   * The fields that the driver has filled in on this visit; an earlier draft that is read only afterwards doesn't
   * replace them.
   */
  const entered: Partial<DraftForm<Kind>> = {};
  /** Calls off the write that waits for the driver to stop typing. */
  let cancelWrite: (() => void) | null = null;

  async function restore(): Promise<void> {
    try {
      const stored = await drafts.read(stopId, kind);
      if (stored?.kind !== kind) return show({ ready: true });
      const { shots, strokes } = getState();
      show({
        form: { ...(stored.form as DraftForm<Kind>), ...entered },
        shots: joinShots(stored.shots, shots),
        strokes: strokes ?? stored.strokes,
        restored: true,
        ready: true,
      });
    } catch (error) {
      ignore(error);
      show({ storageOk: false, ready: true });
    }
  }

  function unschedule(): void {
    cancelWrite?.();
    cancelWrite = null;
  }

  /** Whether the phone now holds what the screen shows. */
  async function write(): Promise<boolean> {
    unschedule();
    await restoring;
    if (!getState().storageOk || cleared || !touched) return false;
    const { form, shots, strokes } = getState();
    const updatedAt = new Date(clock.now()).toISOString();
    const draft = { kind, tripId, stopId, updatedAt, form, shots: [...shots], strokes } as StopDraft;
    try {
      await drafts.write(draft);
      return true;
    } catch (error) {
      ignore(error);
      show({ storageOk: false });
      return false;
    }
  }

  function keep(changes: Partial<StopDraftState<Kind>>): Promise<boolean> {
    touched = true;
    show(changes);
    return write();
  }

  function flush(): void {
    if (cancelWrite) void write();
  }

  return {
    getState,
    subscribe,

    /** Looks for an earlier draft. Returns what to call when the form is left. */
    open: () => {
      restoring ??= restore();
      return flush;
    },
    /** Writes typed text without waiting for a pause, since the app may be ended at any moment. */
    flush,

    /** Changes fields of the form. Typed text is written to the phone when the driver pauses, a choice at once. */
    setForm: (fields: Partial<DraftForm<Kind>>, atOnce = false) => {
      touched = true;
      Object.assign(entered, fields);
      show({ form: { ...getState().form, ...fields } });
      unschedule();
      if (atOnce) void write();
      else cancelWrite = clock.after(DRAFT_TEXT_DELAY_MS, () => void write());
    },
    addShot: (shot: Shot) => keep({ shots: joinShots(getState().shots, [shot]) }),
    setStrokes: (strokes: SignatureStrokes | null) => void keep({ strokes }),
    removeShot: async (clientId: string) => {
      const removed = getState().shots.find((shot) => shot.clientId === clientId);
      const written = await keep({ shots: getState().shots.filter((shot) => shot !== removed) });
      // The photo's file stays if the draft could not be written, since the stored draft still names the photo.
      if (removed && written) await removePhoto(removed.uri).catch(ignore);
    },

    /** Deletes the draft of a stop that is closed now, and writes nothing more. */
    clear: async () => {
      unschedule();
      cleared = true;
      await drafts.clear(stopId).catch(ignore);
    },
  };
}

/** Joins two lists of photos. A photo may be in both if Android ended the app just after the draft was written. */
function joinShots(earlier: readonly Shot[], later: readonly Shot[]): Shot[] {
  const isLater = ({ clientId }: Shot) => later.some((shot) => shot.clientId === clientId);
  return [...earlier.filter((shot) => !isLater(shot)), ...later];
}
