package sa.kelto.tracking

import android.Manifest.permission
import android.app.AlarmManager
import android.app.Application
import android.app.Notification
import android.app.NotificationManager
import android.app.Service
import android.content.ComponentName
import android.content.Context
import android.content.Intent
import android.content.IntentFilter
import android.hardware.Sensor
import android.hardware.SensorManager
import android.location.Location
import android.location.LocationManager
import android.os.Build
import android.os.Bundle
import android.os.Handler
import android.os.Looper
import android.os.PowerManager
import android.os.SystemClock
import android.provider.Settings
import expo.modules.core.ModuleRegistry
import expo.modules.core.interfaces.InternalModule
import expo.modules.interfaces.taskManager.TaskConsumerInterface
import expo.modules.interfaces.taskManager.TaskExecutionCallback
import expo.modules.interfaces.taskManager.TaskInterface
import expo.modules.interfaces.taskManager.TaskManagerInterface
import expo.modules.interfaces.taskManager.TaskManagerUtilsInterface
import expo.modules.kotlin.AppContext
import expo.modules.kotlin.ModuleHolder
import expo.modules.kotlin.ModulesProvider
import expo.modules.kotlin.Promise
import expo.modules.kotlin.events.EventName
import expo.modules.kotlin.functions.AnyFunction
import java.lang.ref.WeakReference
import java.time.Duration
import org.junit.After
import org.junit.Assert.assertEquals
import org.junit.Assert.assertNotNull
import org.junit.Assert.assertNull
import org.junit.Assert.assertThrows
import org.junit.Assert.assertTrue
import org.junit.Before
import org.junit.Test
import org.junit.runner.RunWith
import org.robolectric.Robolectric
import org.robolectric.RobolectricTestRunner
import org.robolectric.RuntimeEnvironment
import org.robolectric.Shadows.shadowOf
import org.robolectric.android.controller.ServiceController
import org.robolectric.annotation.Config
import org.robolectric.annotation.Implementation
import org.robolectric.annotation.Implements
import org.robolectric.shadow.api.Shadow
import org.robolectric.shadows.ShadowLog
import org.robolectric.shadows.ShadowNotificationManager
import org.robolectric.shadows.ShadowSensor
import org.robolectric.shadows.ShadowSystemClock

private const val TASK = "positions"
private const val DRIVER = "driver-1"

/** The module on Android's own code, from the oldest version that the app runs on to a new one. */
@RunWith(RobolectricTestRunner::class)
@Config(sdk = [24, 26, 28, 31, 35], manifest = Config.NONE)
class PhoneTest {
  private val app: Application = RuntimeEnvironment.getApplication()
  private val notices = shadowOf(app.service<NotificationManager>())
  private val places = shadowOf(app.service<LocationManager>())
  private val alarms = shadowOf(app.service<AlarmManager>())
  private val tasks = Tasks(app)
  private val expo = Expo(app, tasks)
  private val positions = expo.module("TarvoLocation")
  private val phone = expo.module("TarvoSensorRange")
  private var service: ServiceController<PositionService>? = null

  @Before
  fun allowEverything() {
    shadowOf(app).grantPermissions(
      permission.ACCESS_FINE_LOCATION, permission.ACCESS_COARSE_LOCATION, permission.ACCESS_BACKGROUND_LOCATION,
    )
    for (provider in PROVIDERS) places.setProviderEnabled(provider, true)
    val sensors = shadowOf(app.service<SensorManager>())
    for (type in listOf(Sensor.TYPE_ACCELEROMETER, Sensor.TYPE_SIGNIFICANT_MOTION)) {
      sensors.addSensor(ShadowSensor.newInstance(type).also { shadowOf(it).setWakeUpFlag(true) })
    }
  }

  @After
  fun endShift() {
    phone.post(EventName.ACTIVITY_ENTERS_BACKGROUND)
    positions.call("stopUpdates", TASK)
    service?.destroy()
    phone.call("clearWatchdog", null)
  }

  private fun startShift() {
    startRecording()
    val texts = Reason.entries.associate { it.id to it.id } + mapOf("channel" to "Interruptions", "title" to "Interrupted")
    phone.call("armWatchdog", DRIVER, "consent-1", System.currentTimeMillis() + 3_600_000, null, "duty-1", "en", texts)
  }

  private fun startRecording() {
    val notice = mapOf("notificationTitle" to "On duty", "notificationBody" to "Position is shared")
    positions.call(
      "startUpdates", TASK,
      mapOf(
        "timeIntervalMs" to 5000.0, "deferredUpdatesIntervalMs" to 15_000.0, "notice" to notice,
        "tarvoAdaptiveDuty" to true, "tarvoParkedIntervalMs" to 30_000.0,
        "tarvoDutyTraceScope" to "a".repeat(64), "tarvoDutyTraceExpiresAt" to System.currentTimeMillis() + 60_000.0,
      ),
    )
    service = Robolectric.buildService(PositionService::class.java, shadowOf(app).nextStartedService)
      .create().startCommand(0, 1)
  }

  private fun fix(speed: Float, provider: String = LocationManager.GPS_PROVIDER) = Location(provider).apply {
    latitude = 24.7136
    longitude = 46.6753
    accuracy = 5f
    time = 1
    elapsedRealtimeNanos = SystemClock.elapsedRealtimeNanos()
    this.speed = speed
  }

  private fun drive(minutes: Int) = repeat(12 * minutes) {
    SystemClock.sleep(5000)
    places.simulateLocation(fix(speed = 12f))
    shadowOf(Looper.getMainLooper()).idle()
  }

  private fun showsNotice(afterMs: Long = 200): Any? {
    var answer: Any? = null
    phone.start("hasTripServiceNotice", TASK) { answer = it }
    shadowOf(Looper.getMainLooper()).idleFor(Duration.ofMillis(afterMs))
    return answer
  }

  private fun told() = notices.allNotifications.mapNotNull { it.extras.getString("android.text") }

  @Test
  fun `a shift's positions reach JavaScript, under a notice that comes back`() {
    startShift()
    assertEquals(true, positions.call("isUpdating", TASK))
    assertEquals(listOf("Position is shared"), told())
    places.simulateLocation(fix(speed = 12f))
    shadowOf(Looper.getMainLooper()).idle()
    assertEquals(listOf(12.0 to false), tasks.received.map { it.getDouble("speed") to it.getBoolean("tarvoDutyParked") })

    assertEquals("fast", (positions.call("getTarvoDutyRequestStateAsync") as Map<*, *>)["mode"])
    assertEquals(1, (positions.call("getTarvoDutyTraceAsync", "a".repeat(64)) as Map<*, *>)["fixes"])
    assertNull(positions.call("getTarvoDutyTraceAsync", "b".repeat(64)))

    positions.call("stopUpdates", TASK)
    assertEquals(false, positions.call("isUpdating", TASK))
    assertEquals(false, showsNotice())
  }

  @Test
  @Config(shadows = [BusyNotices::class])
  fun `a notice that is swiped away comes back without an alarm, also on a busy phone`() {
    startShift()
    for (busyMs in listOf(0L, 4000L)) {
      Shadow.extract<BusyNotices>(app.service<NotificationManager>()).busyMs = busyMs
      app.service<NotificationManager>().cancel(Notices.SERVICE_ID)
      WatchdogReceiver().onReceive(app, Intent(WatchdogReceiver.NOTICE_REMOVED))
      assertEquals(true, showsNotice(afterMs = 5000))
      assertEquals(listOf("Position is shared"), told())
      assertNull(phone.call("readInterruption", DRIVER))
    }
  }

  @Test
  @Config(sdk = [26, 28, 31, 35])
  fun `a driver who switches off just the service's notice is told that notifications are off`() {
    startShift()
    app.service<NotificationManager>().getNotificationChannel("tracking").importance = NotificationManager.IMPORTANCE_NONE
    assertEquals(false, showsNotice())
    WatchdogReceiver().onReceive(app, Intent())
    assertTrue("notification_disabled" in told())
  }

  @Test
  fun `positions that come again after a tunnel are no stall, positions that JavaScript leaves lying or can't keep are`() {
    startShift()
    drive(minutes = 1)
    SystemClock.sleep(12 * 60_000)
    drive(minutes = 1)
    assertNull(phone.call("readInterruption", DRIVER))
    for (answer in listOf(null, false)) {
      tasks.answer = answer
      drive(minutes = 12)
      assertTrue("updates_stale" in told())
      tasks.answer = true
      drive(minutes = 2)
      assertTrue("updates_stale" !in told())
    }
  }

  @Test
  fun `a driver is told when the app is swiped away, and JavaScript reads why`() {
    startShift()
    service!!.get().onTaskRemoved(Intent().setClassName(app, "expo.modules.webbrowser.BrowserProxyActivity"))
    assertEquals(true, positions.call("isUpdating", TASK))
    val screen = ComponentName(app, "sa.kelto.field.MainActivity")
    shadowOf(app.packageManager).run {
      addActivityIfNotPresent(screen)
      addIntentFilterForActivity(screen, IntentFilter(Intent.ACTION_MAIN).apply { addCategory(Intent.CATEGORY_LAUNCHER) })
    }
    var wasStopped: Boolean? = null
    Watcher.onInterruption = { wasStopped = shadowOf(service!!.get()).isStoppedBySelf }
    service!!.get().onTaskRemoved(Intent().setComponent(screen))
    assertTrue("service_stopped" in told())
    assertEquals("told before Android may end the app", false, wasStopped)
    assertEquals("service_stopped", phone.call("currentWatchdogReason", DRIVER, "duty-1"))
    assertEquals(
      listOf("Recording ends: the app was swiped away", "Recording is interrupted: service_stopped"),
      ShadowLog.getLogsForTag("tracking").map { it.msg },
    )
    val interruption = phone.call("readInterruption", DRIVER) as Map<*, *>
    assertEquals("duty-1", interruption["dutyId"])
    phone.call("acknowledgeInterruption", DRIVER, interruption["id"])
    assertNull(phone.call("readInterruption", DRIVER))
    phone.call("clearWatchdog", DRIVER)
    assertTrue("service_stopped" !in told())
  }

  @Test
  fun `an interruption is felt beside a running engine, and told in full on a locked phone`() {
    // For an app made for older phones, Android itself adds the time.
    app.applicationInfo.targetSdkVersion = Build.VERSION.SDK_INT
    startShift()
    phone.call("suspendWatchdog", DRIVER)
    val notice = notices.allNotifications.single { it.extras.getString("android.text") == "service_stopped" }
    assertEquals(Notification.VISIBILITY_PUBLIC, notice.visibility)
    assertTrue(notice.extras.getBoolean(Notification.EXTRA_SHOW_WHEN))
    if (Build.VERSION.SDK_INT < 26) return
    assertTrue(app.service<NotificationManager>().getNotificationChannel(notice.channelId).shouldVibrate())
  }

  @Test
  fun `an alarm that was wiped away comes back only after a restart of the phone or an update of the app`() {
    startShift()
    positions.call("stopUpdates", TASK)
    phone.call("suspendWatchdog", DRIVER)
    assertTrue("service_stopped" in told())
    for ((action, boot) in listOf(null to 0, Intent.ACTION_MY_PACKAGE_REPLACED to 0, Intent.ACTION_BOOT_COMPLETED to 1)) {
      app.service<NotificationManager>().cancelAll()
      Settings.Global.putInt(app.contentResolver, Settings.Global.BOOT_COUNT, boot)
      WatchdogReceiver().onReceive(app, Intent(action))
      assertEquals(action != null, "service_stopped" in told())
    }
  }

  @Test
  fun `an alarm that could not show comes once notifications are on again`() {
    startShift()
    notices.setNotificationsEnabled(false)
    positions.call("stopUpdates", TASK)
    phone.call("suspendWatchdog", DRIVER)
    // Removes the notifications, as Android itself does for an app that may show none.
    app.service<NotificationManager>().cancelAll()
    notices.setNotificationsEnabled(true)
    WatchdogReceiver().onReceive(app, Intent())
    assertEquals(listOf("service_stopped"), told())
  }

  @Test
  fun `a service that Android revives only tells, and stops itself`() {
    startShift()
    positions.call("stopUpdates", TASK)
    service!!.destroy()
    val revived = Robolectric.buildService(PositionService::class.java, null).create()
    revived.get().onStartCommand(null, 0, 1)
    assertTrue(shadowOf(revived.get()).isStoppedBySelf)
    assertTrue("service_stopped" in told())
    revived.destroy()
    service = null
  }

  @Test
  fun `a service that Android restricts recovers when the app is opened, else its driver is told`() {
    startShift()
    val restricted = service!!.get()
    restricted.stopForeground(Service.STOP_FOREGROUND_DETACH)
    phone.post(EventName.ACTIVITY_ENTERS_FOREGROUND)
    assertEquals(false, shadowOf(restricted).isForegroundStopped)
    phone.post(EventName.ACTIVITY_ENTERS_BACKGROUND)

    restricted.stopForeground(Service.STOP_FOREGROUND_REMOVE)
    assertEquals(true, showsNotice())
    service!!.destroy()
    service = null
    assertEquals(listOf("service_stopped"), told())
    assertEquals(false, positions.call("isUpdating", TASK))
  }

  @Test
  fun `a driver who looks at the app is told only what it can't repair, also where no position comes`() {
    startShift()
    phone.post(EventName.ACTIVITY_ENTERS_FOREGROUND)
    for (isRepaired in listOf(true, false)) {
      positions.call("stopUpdates", TASK)
      service!!.destroy()
      phone.call("inspectWatchdog", DRIVER)
      if (isRepaired) startRecording() else service = null
      shadowOf(Looper.getMainLooper()).idleFor(Duration.ofSeconds(20))
      assertEquals(!isRepaired, "service_stopped" in told())
    }
  }

  @Test
  fun `the alarm finds what nobody else has noticed`() {
    startShift()
    val alarm = alarms.peekNextScheduledAlarm()!!
    assertTrue(alarm.triggerAtMs in 1..SystemClock.elapsedRealtime() + Watchdog.LOOK_EVERY_MS)
    assertNull(phone.call("readInterruption", DRIVER))
    places.setLocationEnabled(false)
    WatchdogReceiver().onReceive(app, Intent())
    assertTrue("location_disabled" in told())
    phone.call("clearWatchdog", null)
    assertNull(alarms.peekNextScheduledAlarm())
  }

  @Test
  @Config(sdk = [28, 31, 35])
  fun `a battery saver that switches location off with the screen isn't taken for the driver's own switch`() {
    startShift()
    val power = shadowOf(app.service<PowerManager>()).apply { setIsPowerSaveMode(true) }
    val withScreen = PowerManager.LOCATION_MODE_ALL_DISABLED_WHEN_SCREEN_OFF
    fun reason(locationOn: Boolean, screenOn: Boolean, saver: Int): Any? {
      places.setLocationEnabled(locationOn)
      power.turnScreenOn(screenOn)
      power.setLocationPowerSaveMode(saver)
      WatchdogReceiver().onReceive(app, Intent())
      return phone.call("currentWatchdogReason", DRIVER, "duty-1")
    }
    assertNull(reason(locationOn = true, screenOn = false, withScreen))
    assertEquals("background_restricted", reason(locationOn = false, screenOn = false, withScreen))
    assertEquals("location_disabled", reason(locationOn = false, screenOn = true, withScreen))
    assertEquals("location_disabled", reason(locationOn = false, screenOn = false, PowerManager.LOCATION_MODE_FOREGROUND_ONLY))
  }

  @Test
  fun `JavaScript can end a shift in time also where no position comes`() {
    startShift()
    for (isOver in listOf(false, true)) {
      if (isOver) SystemClock.sleep(3_600_000)
      WatchdogReceiver().onReceive(app, Intent())
      shadowOf(Looper.getMainLooper()).idle()
      assertEquals(isOver, tasks.turns > 0)
    }
  }

  @Test
  fun `one position is the satellites', or the network's where they stay silent`() {
    val found = mutableListOf<Any?>()
    fun wait(seconds: Long) = shadowOf(Looper.getMainLooper()).idleFor(Duration.ofSeconds(seconds))
    fun ask(vararg providers: String) {
      positions.start("current") { fix -> found += ((fix as Map<*, *>)["coords"] as Map<*, *>)["speed"] }
      for (provider in providers) places.simulateLocation(fix(if (provider == "gps") 2f else 1f, provider))
      wait(4)
    }
    ask("network", "gps")
    assertEquals(listOf<Any?>(2.0), found)
    ask("network")
    assertEquals(listOf<Any?>(2.0), found)
    wait(1)
    assertEquals(listOf<Any?>(2.0, 1.0), found)
    assertEquals(emptyList<Any>(), PROVIDERS.flatMap(places::getLocationRequests))
    assertThrows(Throwable::class.java) { positions.call("current").also { wait(15) } }
    places.setLocationEnabled(false)
    assertThrows(Throwable::class.java) { positions.call("current") }
  }

  /** Checked here, since Expo notices an argument of a wrong type only when JavaScript calls the function. */
  @Test
  @Config(sdk = [35])
  fun `each argument has a way out of JavaScript`() {
    val findWays = AnyFunction::class.java.getMethod("getCppRequiredTypes\$expo")
    for (module in expo.modules) for (function in module.definition.functions) findWays.invoke(function)
  }

  @Test
  fun `JavaScript's waits end in time, and after a deep sleep with the next position`() {
    startShift()
    val rang = mutableListOf<String>()
    fun sleep(name: String, ms: Long) = positions.start("sleep", ms) { rang += name }
    sleep("short", 12_000)
    sleep("long", 600_000)
    for ((seconds, expected) in listOf(11L to listOf(), 1L to listOf("short"))) {
      shadowOf(Looper.getMainLooper()).idleFor(Duration.ofSeconds(seconds))
      assertEquals(expected, rang)
    }
    ShadowSystemClock.simulateDeepSleep(Duration.ofMinutes(10))
    places.simulateLocation(fix(speed = 12f))
    shadowOf(Looper.getMainLooper()).idle()
    assertEquals(listOf("short", "long"), rang)
    shadowOf(Looper.getMainLooper()).idleFor(Duration.ofMinutes(10))
    assertEquals(listOf("short", "long"), rang)
  }

  @Test
  @Config(sdk = [35])
  fun `settings read as JavaScript expects them`() {
    assertContract("settings", mapOf("background" to phone.call("backgroundSettings"), "battery" to phone.call("batteryState")))
  }

  @Test
  fun `settings, battery and sensors are read on every version`() {
    val settings = phone.call("backgroundSettings") as Map<*, *>
    assertEquals(false, settings["batteryExempt"])
    assertTrue(settings.values.none { it == null })
    assertNotNull(phone.call("batteryState"))
    assertNotNull(phone.call("accelerometerMaxG"))
    assertEquals(false, phone.call("keepScreenOn", true))
    assertEquals(false, phone.call("openDialer", "https://example.com"))
    assertEquals(true, phone.call("openDialer", "tel:+966500000000"))
    assertEquals(Intent.ACTION_DIAL, shadowOf(app).nextStartedActivity.action)
    for (screen in listOf("batterySaver", "appBattery")) assertEquals(true, phone.call("openPowerSettings", screen))
  }
}

/** A busy phone, which takes `busyMs` to show a notice. */
@Implements(NotificationManager::class)
class BusyNotices : ShadowNotificationManager() {
  var busyMs = 0L

  @Implementation
  override fun notify(tag: String?, id: Int, notice: Notification) {
    if (busyMs == 0L) super.notify(tag, id, notice)
    else Handler(Looper.getMainLooper()).postDelayed({ super.notify(tag, id, notice) }, busyMs)
  }
}

/** Expo's own core with this app's modules, without a JavaScript behind it. */
private class Expo(app: Context, tasks: Tasks) : ModulesProvider {
  // Kept here, since Expo holds both only by weak references.
  @Suppress("DEPRECATION")
  private val react = com.facebook.react.bridge.BridgeReactContext(app)
  private val context = AppContext(this, ModuleRegistry(listOf(tasks), emptyList()), WeakReference(react))

  init {
    context.onCreate()
  }

  val modules: Iterable<ModuleHolder<*>> get() = context.registry

  override fun getModulesMap() =
    listOf(PositionModule::class, SensorRangeModule::class, MotionModule::class).associate { it.java to null }

  fun module(name: String) = modules.first { it.name == name }
}

private fun ModuleHolder<*>.start(name: String, vararg arguments: Any?, answer: (Any?) -> Unit) {
  if (name in definition.syncFunctions) return answer(callSync(name, arrayOf(*arguments)))
  call(name, arrayOf(*arguments), object : Promise {
    override fun resolve(value: Any?) = answer(value)

    override fun reject(code: String?, message: String?, cause: Throwable?) = throw AssertionError(message, cause)
  })
}

private fun ModuleHolder<*>.call(name: String, vararg arguments: Any?): Any? {
  var answer: Any? = null
  start(name, *arguments) { answer = it }
  return answer
}

/** Expo's task manager, and a JavaScript that answers each batch at once or never. */
private class Tasks(private val app: Context) : InternalModule, TaskManagerInterface {
  override fun getExportedInterfaces() = listOf(TaskManagerInterface::class.java)

  private var consumer: TaskConsumerInterface? = null
  val received = mutableListOf<Bundle>()
  var answer: Boolean? = true
  var turns = 0

  private val task = object : TaskInterface {
    override fun getName() = TASK
    override fun getAppScopeKey() = ""
    override fun getAppUrl() = ""
    override fun getConsumer() = this@Tasks.consumer
    override fun getOptions() = emptyMap<String, Any>()
    override fun getOptionsBundle() = Bundle()
    override fun setOptions(options: Map<String, Any>?) = Unit
    override fun execute(data: Bundle?, error: Error?) = execute(data, error, null)
    override fun execute(data: Bundle?, error: Error?, callback: TaskExecutionCallback?) {
      turns += 1
      @Suppress("DEPRECATION")
      data?.getParcelableArrayList<Bundle>("locations")?.mapNotNullTo(received) { it.getBundle("coords") }
      answer?.let { callback?.onFinished(mapOf("result" to it)) }
    }
  }

  override fun registerTask(name: String, type: Class<*>, options: Map<String, Any>?) {
    val maker = type.getDeclaredConstructor(Context::class.java, TaskManagerUtilsInterface::class.java)
    consumer = (maker.newInstance(app, null) as TaskConsumerInterface).also { it.didRegister(task) }
  }

  override fun unregisterTask(name: String, type: Class<*>) {
    consumer?.didUnregister()
    consumer = null
  }

  override fun executeTaskWithBody(body: Bundle) = Unit
  override fun taskHasConsumerOfClass(name: String, type: Class<*>) = consumer != null
  override fun flushQueuedEvents() = Unit
  override fun getAppScopeKey() = ""
}
