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
  /** The driver had begun earlier and finds his work again. */
  restored: boolean;
  /** False once a draft could not be read or written: nothing more is kept. */
  storageOk: boolean;
  /** Whether there is an earlier draft is known. */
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
  /** What the driver has entered so far: an earlier draft that is still being read doesn't undo it. */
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

  function change(changes: Partial<StopDraftState<Kind>>): Promise<boolean> {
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

    /** Looks for an earlier draft; to be closed when the form goes. */
    open: () => {
      restoring ??= restore();
      return flush;
    },
    /** Writes what still waits: the app may be ended at any moment. */
    flush,

    /** Typed text is written when the driver pauses, a choice at once. */
    setForm: (fields: Partial<DraftForm<Kind>>, atOnce = false) => {
      touched = true;
      Object.assign(entered, fields);
      show({ form: { ...getState().form, ...fields } });
      unschedule();
      if (atOnce) void write();
      else cancelWrite = clock.after(DRAFT_TEXT_DELAY_MS, () => void write());
    },
    addShot: (shot: Shot) => change({ shots: joinShots(getState().shots, [shot]) }),
    setStrokes: (strokes: SignatureStrokes | null) => void change({ strokes }),
    removeShot: async (clientId: string) => {
      const removed = getState().shots.find((shot) => shot.clientId === clientId);
      const written = await change({ shots: getState().shots.filter((shot) => shot !== removed) });
      // A stored draft that still names the photo needs its file.
      if (removed && written) await removePhoto(removed.uri).catch(ignore);
    },

    /** The stop is closed: nothing of the draft stays, and nothing more is written. */
    clear: async () => {
      unschedule();
      cleared = true;
      await drafts.clear(stopId).catch(ignore);
    },
  };
}

/** A photo may come a second time, when Android has ended the app just after the draft was written. */
function joinShots(earlier: readonly Shot[], later: readonly Shot[]): Shot[] {
  const isLater = ({ clientId }: Shot) => later.some((shot) => shot.clientId === clientId);
  return [...earlier.filter((shot) => !isLater(shot)), ...later];
}
