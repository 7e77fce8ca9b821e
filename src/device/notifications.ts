import * as Notifications from "expo-notifications";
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
  /** The data of the notice that was tapped last. */
  lastTapped(): Promise<Record<string, unknown> | null>;
  onTapped(listener: (data: Record<string, unknown>) => void): () => void;
  /** Waits and lengths in turn, in ms. */
  vibrate(pattern: number[]): void;
}

export const notifications: NotificationsPort = {
  setChannel: async ({ id, name, vibrationPattern }) => {
    await Notifications.setNotificationChannelAsync(id, {
      name,
      vibrationPattern,
      importance: Notifications.AndroidImportance.MAX,
      sound: "default",
    });
  },
  hasPermission: async () => (await Notifications.getPermissionsAsync()).granted,
  requestPermission: async () => (await Notifications.requestPermissionsAsync()).granted,
  showInForeground: () =>
    Notifications.setNotificationHandler({
      handleNotification: async () => ({
        shouldShowBanner: true,
        shouldShowList: true,
        shouldPlaySound: true,
        shouldSetBadge: false,
      }),
    }),
  show: async (identifier, content, { channelId, afterSeconds }) => {
    await Notifications.scheduleNotificationAsync({
      identifier,
      content: { ...content, sound: "default" },
      trigger:
        afterSeconds === undefined
          ? { channelId }
          : {
              type: Notifications.SchedulableTriggerInputTypes.TIME_INTERVAL,
              seconds: afterSeconds,
              channelId,
            },
    });
  },
  cancel: (identifier) => Notifications.cancelScheduledNotificationAsync(identifier),
  dismiss: (identifier) => Notifications.dismissNotificationAsync(identifier),
  lastTapped: async () => dataOf(Notifications.getLastNotificationResponse()),
  onTapped: (listener) => {
    const subscription = Notifications.addNotificationResponseReceivedListener((response) => {
      const data = dataOf(response);
      if (data) listener(data);
    });
    return () => subscription.remove();
  },
  vibrate: (pattern) => Vibration.vibrate(pattern),
};

function dataOf(response: Notifications.NotificationResponse | null): Record<string, unknown> | null {
  return response?.notification.request.content.data ?? null;
}
