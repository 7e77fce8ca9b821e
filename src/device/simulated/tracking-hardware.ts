import { pause } from "../../async/clock";
import { type Phone } from "../phone";
import {
  type FindSensorRangeModule,
  type BackgroundSettings,
  type SensorRangeModule,
} from "../sensor-range-module";
import { createFaults, type Faults } from "./faults";
import { createSimulatedLocation, type SimulatedLocation, type TaskHost } from "./simulated-location";
import { createSimulatedMotion, type SimulatedMotion } from "./simulated-motion";
import { createSimulatedNotices, type SimulatedNotices } from "./simulated-notices";
import { createSimulatedPermissions, type SimulatedPermissions } from "./simulated-permissions";
import { createSimulatedWatchdog, type SimulatedWatchdog } from "./simulated-watchdog";
import { createTruck, type Truck } from "./truck";
import { type WorldClock } from "./virtual-clock";

/** What this app's own native module finds in the phone. */
export interface SimulatedModule {
  /** Whether the app's build has the module. */
  present: boolean;
  battery: { batteryPct: number | null; charging: boolean | null };
  settings: BackgroundSettings;
  accelerometerMaxG: number | null;
  /** Screens that were opened and numbers that were dialled, as "call argument". */
  readonly opened: string[];
  keepsScreenOn: boolean;
}

/** The truck and all of the phone that tracking needs. It goes on while the app's process comes and goes. */
export interface TrackingHardware {
  truck: Truck;
  /** The truck stops dead, and the phone feels the blow. */
  crash(peakG?: number): void;
  location: SimulatedLocation;
  motion: SimulatedMotion;
  permissions: SimulatedPermissions;
  notices: SimulatedNotices;
  watchdog: SimulatedWatchdog;
  module: SimulatedModule;
  /** What goes wrong with calls into the phone, by the name that the port gives the call. */
  faults: Pick<Faults, "set" | "clear">;
}

export type TrackingPorts = Pick<
  Phone,
  "location" | "motionSensors" | "notifications" | "permissions" | "settings" | "sensorRangeModule"
>;

export function createTrackingHardware(options: {
  clock: WorldClock;
  uuid: () => string;
  isActive: () => boolean;
}) {
  const { clock, isActive } = options;
  const truck = createTruck(clock.elapsed);
  const permissions = createSimulatedPermissions();
  const faults = createFaults(clock);
  const location = createSimulatedLocation({ clock, truck, permissions });
  const isAsleep = () => location.isParked() && !isActive();
  const motion = createSimulatedMotion({ clock, truck, isAsleep });
  const notices = createSimulatedNotices({ clock, permissions, isActive });
  const module: SimulatedModule = {
    present: true,
    battery: { batteryPct: 80, charging: true },
    settings: { appBuild: 1, batteryExempt: true, backgroundRestricted: false, powerSaveMode: false },
    accelerometerMaxG: 8,
    opened: [],
    keepsScreenOn: false,
  };
  const isRestricted = () => module.settings.backgroundRestricted === true;
  const watchdog = createSimulatedWatchdog({
    clock,
    location,
    permissions,
    notices,
    isRestricted,
    uuid: options.uuid,
  });

  const isMissing = (task: string) =>
    location.updates()?.task === task &&
    permissions.notifications === "granted" &&
    location.noticeShows(task) === false;
  const open = (screen: string) => {
    module.opened.push(screen);
    return true;
  };
  const nativeCalls: Required<SensorRangeModule> = {
    ...watchdog.calls,
    hasTripServiceNotice: async (task) => {
      // The module puts a missing notice up again, and Android gets five seconds to show it.
      for (let ms = 160; ms <= 2560 && isMissing(task); ms *= 2) await pause(clock, ms);
      return location.noticeShows(task);
    },
    batteryState: () => module.battery,
    backgroundSettings: () => module.settings,
    accelerometerMaxG: async () => module.accelerometerMaxG,
    requestBatteryExemption: async () => open("requestBatteryExemption"),
    openBatterySettings: async () => open("openBatterySettings"),
    openPowerSettings: async (screen) => open(`openPowerSettings ${screen}`),
    openDialer: async (link) => open(`openDialer ${link}`),
    keepScreenOn: async (on) => {
      module.keepsScreenOn = on;
      return true;
    },
  };

  const hardware: TrackingHardware = {
    truck,
    location,
    motion,
    permissions,
    notices,
    watchdog,
    module,
    faults,
    crash: (peakG) => {
      truck.stopDead();
      motion.impact(peakG);
    },
  };

  return {
    hardware,
    /** The ports of a new process. `mortal` keeps answers from it once it is dead. */
    connect: (host: TaskHost, mortal: <Port extends object>(port: Port) => Port): TrackingPorts => {
      if (isActive()) watchdog.cameToFront();
      host.appState.onChange((active) => active && watchdog.cameToFront());
      const port = <Port extends object>(calls: Port) => mortal(faults.apply(calls));
      const native = mortal(faults.apply(nativeCalls, { inOrder: true }));
      const sensorRangeModule: FindSensorRangeModule = () => (module.present ? native : null);
      return {
        location: port(location.connect(host)),
        motionSensors: motion.connect(),
        notifications: port(notices.connect()),
        permissions: port(permissions.port),
        settings: port({
          openApp: async () => void open("openApp"),
          openLocation: async () => void open("openLocation"),
        }),
        sensorRangeModule,
      };
    },
    disconnect: () => {
      location.disconnect();
      motion.disconnect();
      notices.disconnect();
      watchdog.disconnect();
    },
    reboot: watchdog.reboot,
    /** Motion sensors are silent on a sleeping phone; while the truck is parked nobody needs them. */
    keepsAwake: () =>
      location.updates() !== null && motion.isHeard() && !location.fix().coords.tarvoDutyParked,
  };
}
