package sa.kelto.tracking

import android.content.Context
import android.os.Bundle
import android.os.Handler
import android.os.PowerManager
import expo.modules.core.interfaces.DoNotStrip
import expo.modules.interfaces.taskManager.TaskConsumer
import expo.modules.interfaces.taskManager.TaskInterface
import expo.modules.interfaces.taskManager.TaskManagerUtilsInterface

/**
 * Hands positions to JavaScript. Expo makes this class by reflection, with just this constructor, also when the phone
 * starts, so making it must not start anything. A minified build keeps the constructor only if the constructor is
 * marked, too.
 */
@DoNotStrip
class PositionTask @DoNotStrip constructor(context: Context, utils: TaskManagerUtilsInterface?) :
  TaskConsumer(context, utils) {
  override fun taskType() = "tracking"

  override fun didRegister(task: TaskInterface) {
    current = task
  }

  /** Expo calls this also when JavaScript no longer knows the task. */
  override fun didUnregister() {
    current = null
    context?.let(PositionService::stop)
  }

  companion object {
    private const val LONGEST_MS = 90_000L

    @Volatile
    private var current: TaskInterface? = null

    /** The thread on which Expo runs this module's functions. Expo's task service may be called only there. */
    @Volatile
    var expoThread: Handler? = null

    /**
     * Gives positions to JavaScript and then tells `done` whether JavaScript has worked through them: it may fail, for
     * instance on a full disk, or be out of reach.
     */
    fun hand(context: Context, fixes: List<Fix>, done: (taken: Boolean) -> Unit) {
      // Keeps the processor awake until JavaScript has answered, since uploads and the question after a crash go on
      // while the screen is off. Each batch has a lock of its own, so that none ends another's.
      val awake = context.service<PowerManager>()
        .newWakeLock(PowerManager.PARTIAL_WAKE_LOCK, "tracking:batch")
      awake.setReferenceCounted(false)
      awake.acquire(LONGEST_MS)
      Sleeps.catchUp()
      val finish = { taken: Boolean ->
        if (!taken) warn("JavaScript has not taken in ${fixes.size} positions")
        done(taken)
        awake.release()
      }
      val posted = expoThread?.post {
        val task = current
        if (task == null) finish(false)
        else task.execute(bundle(fixes, moment()), null) { answer -> finish(answer["result"] == true) }
      }
      if (posted != true) finish(false)
    }

    private fun bundle(fixes: List<Fix>, now: Moment) = Bundle().apply {
      putParcelableArrayList("locations", ArrayList(fixes.map { bundle(it.toMap(now)) }))
    }

    private fun bundle(values: Map<*, *>): Bundle = Bundle().apply {
      for ((key, value) in values) when (value) {
        is Map<*, *> -> putBundle(key as String, bundle(value))
        is Long -> putLong(key as String, value)
        is Double -> putDouble(key as String, value)
        is Boolean -> putBoolean(key as String, value)
        else -> putString(key as String, value as String?)
      }
    }
  }
}
