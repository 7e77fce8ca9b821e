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
  /** Calls off a notice that waits. */
  cancel(identifier: string): Promise<void>;
  /** Takes away a notice that is showing. */
  dismiss(identifier: string): Promise<void>;
  /** Calls back once with the data of each notice that is tapped, also of the one that has started the app. */
  onTapped(listener: (data: Record<string, unknown>) => void): () => void;
  /** Vibrates; the pattern has waits and lengths in turn, in ms. */
  vibrate(pattern: number[]): void;
}

/** Loads the library only when it is needed, since it starts to listen for pushes, of which this app has none. */
const load = () => import("expo-notifications");

export const notifications: NotificationsPort = {
  setChannel: async ({ id, name, vibrationPattern }) => {
    const { AndroidImportance, setNotificationChannelAsync } = await load();
    const importance = AndroidImportance.MAX;
    // No sound is named, so the channel has the phone's own; a name would be that of a file in the app.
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
        // The phone's last response is cleared, since this tap would otherwise count again at the next start.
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

/** A failure to load is ignored, since without the service no notice can be tapped either. */
const ignore = () => undefined;
