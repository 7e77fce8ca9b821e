/** Screens of the phone's own settings. */
export interface SystemSettingsPort {
  openApp(): Promise<void>;
  openLocation(): Promise<void>;
}
