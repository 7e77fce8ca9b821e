package sa.kelto.tracking

import android.content.Context

/** Keeps the phone's one GPS trace, in memory and, for the next process, in the app's preferences. */
object Traces {
  private const val SAVE_EVERY_MS = 60_000L

  private var trace: GpsTrace? = null
  private var isRead = false
  private var savedAt = 0L

  /** Goes on with the trace of this scope or begins it. */
  @Synchronized
  fun open(context: Context, scope: String, expiresAt: Long) {
    trace = startGpsTrace(scope, expiresAt, kept(context))
  }

  @Synchronized
  fun change(context: Context, step: GpsTrace.(Moment) -> GpsTrace) {
    val before = kept(context) ?: return
    val now = moment()
    val after = before.step(now)
    trace = after
    if (after.events != before.events || now.elapsed - savedAt >= SAVE_EVERY_MS) save(context, now)
  }

  @Synchronized
  fun read(context: Context, scope: String): Map<String, Any?>? =
    kept(context)?.takeIf { it.isOpen(scope, moment()) }?.toMap()

  @Synchronized
  fun clear(context: Context, scope: String) {
    if (kept(context)?.scope != scope) return
    trace = null
    save(context, moment())
  }

  private fun kept(context: Context): GpsTrace? {
    if (!isRead) trace = gpsTraceOf(preferences(context).getString(KEY, null))
    isRead = true
    return trace
  }

  private fun save(context: Context, now: Moment) {
    savedAt = now.elapsed
    preferences(context).edit().putString(KEY, trace?.toText()).apply()
  }

  private const val KEY = "trace"
}
