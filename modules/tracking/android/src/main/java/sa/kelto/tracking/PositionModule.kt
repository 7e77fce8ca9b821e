package sa.kelto.tracking

import android.content.Context
import android.os.Handler
import android.os.Looper
import expo.modules.interfaces.taskManager.TaskManagerInterface
import expo.modules.kotlin.Promise
import expo.modules.kotlin.functions.Queues
import expo.modules.kotlin.modules.Module
import expo.modules.kotlin.modules.ModuleDefinition

/** Starts and stops the service that records positions for a JavaScript task, and finds single positions. */
class PositionModule : Module() {
  private val context: Context get() = checkNotNull(appContext.reactContext) { "The app is closing" }
  private val tasks get() = checkNotNull(appContext.legacyModule<TaskManagerInterface>()) { "No task manager" }

  override fun definition() = ModuleDefinition {
    Name("TarvoLocation")

    AsyncFunction("startUpdates") { task: String, options: Map<String, Any?> ->
      check(locationAccess(context) != LocationAccess.NONE) { "Location is not allowed" }
      PositionTask.expoThread = Handler(checkNotNull(Looper.myLooper()))
      tasks.registerTask(task, PositionTask::class.java, emptyMap())
      PositionService.start(context, RecordingOptions.of(task, options))
    }

    AsyncFunction("stopUpdates") { task: String ->
      PositionService.stop(context)
      if (tasks.taskHasConsumerOfClass(task, PositionTask::class.java)) {
        tasks.unregisterTask(task, PositionTask::class.java)
      }
    }

    AsyncFunction("isUpdating") { task: String -> PositionService.task == task }

    AsyncFunction("current") { promise: Promise ->
      check(locationAccess(context) != LocationAccess.NONE) { "Location is not allowed" }
      check(isLocationOn(context)) { "Location is off" }
      OneFix(context) { fix ->
        if (fix == null) promise.reject("ERR_NO_POSITION", "No position found", null)
        else promise.resolve(fix.toMap(moment()))
      }
    }.runOnQueue(Queues.MAIN)

    AsyncFunction("getTarvoDutyRequestStateAsync") { PositionService.dutyRequest() }

    AsyncFunction("getTarvoDutyTraceAsync") { scope: String -> Traces.read(context, scope) }

    AsyncFunction("clearTarvoDutyTraceAsync") { scope: String -> Traces.clear(context, scope) }

    // Runs on the main thread: JavaScript sleeps to give up on calls that hang, and such calls block Expo's own thread.
    // If the JavaScript that asked is gone by the end, Expo drops the answer.
    AsyncFunction("sleep") { ms: Long, promise: Promise ->
      Sleeps.start(ms) { promise.resolve(null) }
    }.runOnQueue(Queues.MAIN)
  }
}
