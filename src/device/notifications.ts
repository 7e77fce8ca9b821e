import { type NotificationResponse } from "expo-notifications";
import { Vibration } from "react-native";

export interface NotificationContent {
  title: string;
  body: string;
  data: Record<string, unknown>;
}

/** Notices with sound and vibration that this phone shows by itself. */
export interface NotificationsPort {
  /** Makes the channel or updates it: highest importance, default sound. */
  setChannel(channel: { id: string; name: string; vibrationPattern: number[] }): Promise<void>;
  hasPermission(): Promise<boolean>;
  requestPermission(): Promise<boolean>;
  /** While the app is in front: banner, list and sound, no badge. */
  showInForeground(): void;
  /** Shows it now, or after a delay. The same identifier replaces a former one. */
  show(
    identifier: string,
    content: NotificationContent,
    options: { channelId: string; afterSeconds?: number },
  ): Promise<void>;
  /** Calls off one that waits. */
  cancel(identifier: string): Promise<void>;
  /** Takes one away that shows. */
  dismiss(identifier: string): Promise<void>;
  /** Told the data of each notice that is tapped, once; also of the one that has started the app. */
  onTapped(listener: (data: Record<string, unknown>) => void): () => void;
  /** Waits and lengths in turn, in ms. */
  vibrate(pattern: number[]): void;
}

/** Not before it is needed: it starts to listen for pushes, which this app has none of. */
const load = () => import("expo-notifications");

export const notifications: NotificationsPort = {
  setChannel: async ({ id, name, vibrationPattern }) => {
    const { AndroidImportance, setNotificationChannelAsync } = await load();
    const importance = AndroidImportance.MAX;
    // Without a sound named it takes the phone's own; any name would be that of a file in the app.
    await setNotificationChannelAsync(id, { name, vibrationPattern, importance });
  },
  hasPermission: async () => (await (await load()).getPermissionsAsync()).granted,
  requestPermission: async () => (await (await load()).requestPermissionsAsync()).granted,
  showInForeground: () =>
    void load().then(({ setNotificationHandler }) =>
      setNotificationHandler({
        handleNotification: async () => ({
          shouldShowBanner: true,
          shouldShowList: true,
          shouldPlaySound: true,
          shouldSetBadge: false,
        }),
      }),
    ),
  show: async (identifier, content, { channelId, afterSeconds }) => {
    const { SchedulableTriggerInputTypes, scheduleNotificationAsync } = await load();
    const type = SchedulableTriggerInputTypes.TIME_INTERVAL;
    await scheduleNotificationAsync({
      identifier,
      content: { ...content, sound: "default" },
      trigger: afterSeconds === undefined ? { channelId } : { type, seconds: afterSeconds, channelId },
    });
  },
  cancel: async (identifier) => (await load()).cancelScheduledNotificationAsync(identifier),
  dismiss: async (identifier) => (await load()).dismissNotificationAsync(identifier),
  onTapped: (listener) => {
    let stop = () => {};
    let stopped = false;
    load().then((module) => {
      if (stopped) return;
      const take = (response: NotificationResponse | null) => {
        if (response?.actionIdentifier !== module.DEFAULT_ACTION_IDENTIFIER) return;
        const { identifier, content } = response.notification.request;
        const last = module.getLastNotificationResponse();
        // Kept by the phone, it would count again at the next start.
        if (last?.notification.request.identifier === identifier) module.clearLastNotificationResponse();
        listener(content.data ?? {});
      };
      const subscription = module.addNotificationResponseReceivedListener(take);
      stop = () => subscription.remove();
      take(module.getLastNotificationResponse());
    }, ignore);
    return () => {
      stopped = true;
      stop();
    };
  },
  vibrate: (pattern) => Vibration.vibrate(pattern),
};

/** Without the service nothing can be tapped either. */
const ignore = () => undefined;
