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
