export const tracking = {
  "driver.battery.why": "Check battery settings before you start",
  "driver.battery.ios": "Allow location: Always",
  "driver.battery.afterInterruption": "Fix these, then tap Resume sharing.",
  "driver.battery.open": "Open battery settings",
  "driver.battery.manual": "Couldn't open · open phone settings yourself",
  "driver.battery.xiaomi":
    'Settings › search "Background autostart" › allow Tarvo\nTarvo app info › Battery saver › No restrictions',
  "driver.battery.oppo": "Tarvo app info › Battery usage\nAllow background activity and auto launch",
  "driver.battery.vivo": 'Settings › search "Autostart" › allow Tarvo\nBattery › allow background power use',
  "driver.battery.huawei":
    "Battery › App launch › Tarvo\nManage manually › allow auto-launch, secondary launch, background",
  "driver.battery.samsung":
    "Battery › Background usage limits\nRemove Tarvo from Sleeping and Deep sleeping apps\nAdd Tarvo to Never sleeping apps",
  "driver.battery.motorola":
    "Tarvo app info › Battery\nAllow background usage › Unrestricted\nSettings › Battery › Battery Saver: off (it turns location off when the screen is off)",
  "driver.battery.tecno": "Phone Master › Auto-start › allow Tarvo\nTarvo app info › Battery › Unrestricted",
  "driver.battery.other": "Phone settings › Apps › Tarvo\nBattery › allow background usage",
  "driver.health.title": "Tracking health",
  "driver.health.sampling": "Sampling: {mode}",
  "driver.health.sampling.trip": "Trip · GPS every second",
  "driver.health.sampling.moving": "Moving · GPS every 5 s, position every 15 s",
  "driver.health.sampling.parked": "Parked · one fix every 30 s, position every minute",
  "driver.health.sampling.unknown": "Unconfirmed",
  "driver.health.sampling.off": "Off",
  "driver.health.lastFix": "Last fix: {age}",
  "driver.health.age.none": "none yet",
  "driver.health.age.seconds": "{n} s ago",
  "driver.health.age.minutes": "{n} min ago",
  "driver.health.queued": "Waiting to send: {count} positions",
  "driver.health.battery": "Battery optimisation: {state}",
  "driver.health.battery.exempt": "Tarvo exempt",
  "driver.health.battery.standard": "standard (not exempt)",
  "driver.health.battery.restricted": "background restricted by the phone",
  "driver.health.battery.unknown": "unknown",
  "driver.health.powerSave": "Battery saver is on · the phone may delay positions",
  "driver.health.saverBlocks": "Battery saver is on · location stops when the screen is off",
  "driver.blocker.title": "Tracking will stop",
  "driver.blocker.battery_saver_location":
    "Battery Saver turns location off when the screen is off. Tarvo cannot share your position while the phone is in your pocket.",
  "driver.blocker.background_restricted":
    "The phone restricts Tarvo in the background and will stop the sharing service.",
  "driver.blocker.fix.battery_saver_location":
    "Turn Battery Saver off: Settings › Battery › Battery Saver › Use Battery Saver: off. Turn its schedule off too.",
  "driver.blocker.fix.background_restricted":
    "Tarvo app info › Battery › Allow background usage › Unrestricted",
  "driver.blocker.open.battery_saver_location": "Open Battery Saver",
  "driver.blocker.open.background_restricted": "Open Tarvo battery settings",
  "driver.blocker.throttle": "With the screen off the phone sends one position every 30 minutes.",
  "driver.blocker.screen.why":
    "While charging, Tarvo can keep the screen on and dimmed so location keeps working on this trip. The screen uses more battery than GPS, and the charger must stay connected.",
  "driver.blocker.screen.hold": "Keep the screen on while charging",
  "driver.blocker.screen.release": "Let the screen turn off",
  "driver.blocker.screen.held": "The screen stays on while Tarvo is open",
  "driver.blocker.later": "Not now · remind me in 10 minutes",
  "driver.diagnostics.notice":
    "Tarvo prepares a diagnostic report by itself after a possible crash or when tracking is interrupted. You can also send one yourself. It holds the app version, phone model family, system version, tracking changes, recent error codes and how many positions were saved and sent. It holds no coordinates. Tarvo keeps reports for 7 days and records who submitted them in its audit log. Dispatch and authorised managers can see an interruption warning for your current shift.",
  "driver.diagnostics.send": "Send diagnostics",
  "driver.diagnostics.queued": "Report saved · will be sent",
  "driver.diagnostics.failed": "Not queued · try again",
  "driver.diagnostics.line": "Diagnostics on",
  "driver.recovery.location_disabled": "Location is off",
  "driver.recovery.approximate_location": "Precise location is off",
  "driver.recovery.permission_lost": "Allow location: All the time",
  "driver.recovery.notification_denied": "Notifications are off",
  "driver.recovery.foreground_notice_missing": "Sharing notification is missing",
  "driver.recovery.rebooted": "Phone restarted",
  "driver.recovery.service_stopped": "Location service stopped",
  "driver.recovery.location_stale": "Location updates stalled",
  "driver.recovery.background_restricted": "Battery settings may block sharing",
  "driver.recovery.unknown": "Sharing stopped · cause unknown",
  "driver.recovery.watchdog": "Sharing on · auto-checks unavailable",
  "driver.recovery.action.watchdog": "Retry checks",
  "driver.recovery.action.app": "Open Tarvo settings",
  "driver.recovery.action.location": "Open location settings",
  "driver.recovery.action.restart": "Resume sharing",
  "driver.recovery.permission_lost_ios": "Allow location: Always",
  "driver.sheet.whyLocation.title": "Why location is saved",
  "driver.sheet.whyLocation.body":
    "Your position is saved once with each delivery step.\nSteps still work without it.\nOn duty, the tracking notice applies: Profile › Tracking notice.",
  "driver.sheet.measurements.title": "Trip measurements",
  "driver.sheet.measurements.body":
    "Data from before the detector update is not verified.\nTotals for the whole trip are not available.\nDistance and events count from the update.",
  "driver.sheet.safetyQueue.title": "Waiting to send",
  "driver.sheet.safetyQueue.body":
    "Safety data is saved on this phone.\nIt sends by itself; some records retry once a day.\nSigning out keeps it; it sends after you sign in again.",
  "driver.sheet.diagnostics.title": "Diagnostics",
  "driver.sheet.diagnostics.body":
    "A report is saved to send after a possible crash or tracking interruption. You can also send one.\nIt holds app, phone and system versions, tracking changes, error codes and position counts. No coordinates.\nKept 7 days; the audit log records the sender. Dispatch and authorized managers see interruption warnings for your shift.",
  "driver.sheet.battery.title": "Battery settings",
  "driver.sheet.battery.body": "A locked phone may pause sharing. Menus vary by phone.",
  "driver.sheet.iosLocation.title": "Location on iPhone",
  "driver.sheet.iosLocation.body":
    "Needed when the screen is locked.\nAllow While Using Tarvo, then choose Always.\nChose Allow Once? Settings › Privacy & Security › Location Services › Tarvo.",
  "driver.sheet.autoChecks.title": "Auto-checks",
  "driver.sheet.autoChecks.body":
    "No alert if sharing stops while Tarvo is closed.\nSharing still works.\nTap Retry checks.",
  "driver.sheet.officeTv.title": "Office TV",
  "driver.sheet.permissions.title": "Permissions",
  "driver.sheet.permissions.body":
    "Android: allow location all the time, and notifications.\niPhone: allow location Always.",
  "driver.sheet.turnOnLocationIos.body":
    "Settings › Privacy & Security › Location Services › On.\nReturn to Tarvo and start sharing.",
  "driver.sheet.safetyUploads.body":
    "Held: routine records for a trip the server does not know.\nThey stay on this phone and retry once a day.\nCrash alerts for an unknown trip retry hourly.",
  "driver.sheet.drivingEvents.body":
    "Sent events are removed from this phone.\nRow: time · event · peak · start speed · source.",
  "driver.sheet.sensorReport.title": "Sensor report · test account",
  "driver.sheet.crashStatus.title": "Safety check status",
  "driver.sheet.crashStatus.body":
    "No answer in time? The alert reaches dispatch once it is sent.\nNot sent yet means saved on this phone; it sends when there is signal.\nYou can still change your answer.",
};
