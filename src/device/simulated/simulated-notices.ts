import { type Clock } from "../../async/clock";
import { type NotificationContent, type NotificationsPort } from "../notifications";
import { type SimulatedPermissions } from "./simulated-permissions";

export interface Notice extends NotificationContent {
  identifier: string;
  channelId: string;
  state: "waiting" | "shown" | "cancelled" | "dismissed" | "suppressed";
}

export interface SimulatedNotices {
  /** Every notice there ever was, oldest first. */
  readonly all: Notice[];
  showing(): Notice[];
  readonly vibrations: number[][];
  /** The driver taps a notice; it goes away. */
  tap(identifier: string): void;
  /** How the phone itself puts up a notice, also while the app is dead. */
  post(notice: Omit<Notice, "state">): void;
  dismiss(identifier: string): void;
  /** The notices of a new process. */
  connect(): NotificationsPort;
  /** The process has ended. */
  disconnect(): void;
}

export function createSimulatedNotices(options: {
  clock: Clock;
  permissions: SimulatedPermissions;
  isActive: () => boolean;
}): SimulatedNotices {
  const { clock, permissions, isActive } = options;
  const all: Notice[] = [];
  const vibrations: number[][] = [];
  /** A notice that was tapped while nobody listened, of which the next process hears. */
  let unheard: Notice | null = null;
  const listeners = new Set<(data: Record<string, unknown>) => void>();
  let showsInForeground = false;

  const change = (identifier: string, from: Notice["state"], to: Notice["state"]) => {
    for (const notice of all)
      if (notice.identifier === identifier && notice.state === from) notice.state = to;
  };
  const present = (notice: Notice, fromApp: boolean) => {
    change(notice.identifier, "shown", "dismissed");
    const allowed = permissions.notifications === "granted";
    notice.state = allowed && (!fromApp || !isActive() || showsInForeground) ? "shown" : "suppressed";
  };

  return {
    all,
    vibrations,
    showing: () => all.filter(({ state }) => state === "shown"),
    tap: (identifier) => {
      const notice = all.find((one) => one.identifier === identifier && one.state === "shown");
      if (!notice) throw new Error(`No notice ${identifier} is showing`);
      notice.state = "dismissed";
      unheard = listeners.size === 0 ? notice : null;
      for (const listener of [...listeners]) listener(notice.data);
    },
    post: (content) => {
      const notice: Notice = { ...content, state: "waiting" };
      present(notice, false);
      all.push(notice);
    },
    dismiss: (identifier) => change(identifier, "shown", "dismissed"),
    disconnect: () => listeners.clear(),
    connect: () => {
      showsInForeground = false;
      return {
        setChannel: async () => undefined,
        hasPermission: async () => (await permissions.port.read("notifications")).granted,
        requestPermission: async () => (await permissions.port.request("notifications")).granted,
        showInForeground: () => void (showsInForeground = true),
        show: async (identifier, content, { channelId, afterSeconds }) => {
          change(identifier, "waiting", "cancelled");
          const notice: Notice = { identifier, channelId, ...content, state: "waiting" };
          if (afterSeconds === undefined) present(notice, true);
          else clock.after(afterSeconds * 1000, () => notice.state === "waiting" && present(notice, true));
          all.push(notice);
        },
        cancel: async (identifier) => change(identifier, "waiting", "cancelled"),
        dismiss: async (identifier) => change(identifier, "shown", "dismissed"),
        onTapped: (listener) => {
          listeners.add(listener);
          if (unheard) listener(unheard.data);
          unheard = null;
          return () => void listeners.delete(listener);
        },
        vibrate: (pattern) => void vibrations.push(pattern),
      };
    },
  };
}
