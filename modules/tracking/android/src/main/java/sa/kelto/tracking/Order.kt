package sa.kelto.tracking

import org.json.JSONObject

/** How JavaScript wants positions to be recorded: its options as one text, so that Android can carry it. */
class Order(val text: String) {
  private val options = JSONObject(text)
  private val notice = options.getJSONObject("notice")

  val task: String = options.getString("task")
  val title: String = notice.getString("notificationTitle")
  val body: String = notice.getString("notificationBody")
  val intervalMs = options.getLong("timeIntervalMs")

  /** Positions are handed over together after this time. */
  val deferMs = options.optLong("deferredUpdatesIntervalMs", 0)

  /** Null unless the phone itself shall record less while parked. */
  val parkedIntervalMs = if (options.optBoolean("tarvoAdaptiveDuty")) options.getLong("tarvoParkedIntervalMs") else null
  val traceScope = options.textOrNull("tarvoDutyTraceScope")
  val traceExpiresAt = options.optLong("tarvoDutyTraceExpiresAt", 0)

  companion object {
    fun of(task: String, options: Map<String, Any?>) = Order(JSONObject(options + ("task" to task)).toString())
  }
}
