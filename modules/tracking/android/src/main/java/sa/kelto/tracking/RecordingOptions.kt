package sa.kelto.tracking

import org.json.JSONObject

/**
 * How JavaScript wants positions to be recorded. The options are kept as one text, so that they fit into the intent
 * that starts the service.
 */
class RecordingOptions(val text: String) {
  private val values = JSONObject(text)
  private val notice = values.getJSONObject("notice")

  val task: String = values.getString("task")
  val title: String = notice.getString("notificationTitle")
  val body: String = notice.getString("notificationBody")
  val intervalMs = values.getLong("timeIntervalMs")

  /** While the app is out of sight, positions are collected for this long and go to JavaScript together. */
  val deferMs = values.optLong("deferredUpdatesIntervalMs", 0)

  /** How often positions are recorded while the truck is parked; null unless the phone itself is to slow down then. */
  val parkedIntervalMs = if (values.optBoolean("tarvoAdaptiveDuty")) values.getLong("tarvoParkedIntervalMs") else null
  val traceScope = values.textOrNull("tarvoDutyTraceScope")
  val traceExpiresAt = values.optLong("tarvoDutyTraceExpiresAt", 0)

  companion object {
    fun of(task: String, options: Map<String, Any?>) =
      RecordingOptions(JSONObject(options + ("task" to task)).toString())
  }
}
