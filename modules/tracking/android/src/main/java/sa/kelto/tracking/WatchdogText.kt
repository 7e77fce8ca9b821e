package sa.kelto.tracking

import org.json.JSONArray
import org.json.JSONException
import org.json.JSONObject

/** The watchdog's state as text, to be stored, since it must outlive the process and a restart of the phone. */
fun Watchdog.toText(): String = JSONObject(
  mapOf(
    "watches" to watches.mapValues { (_, watch) ->
      mapOf(
        "consentId" to watch.consentId,
        "tripId" to watch.tripId,
        "dutyId" to watch.dutyId,
        "texts" to watch.texts,
        "expiresAt" to watch.expiresAt,
        "lastsMs" to watch.lastsMs,
        "since" to watch.since,
        "countedIn" to watch.countedIn,
        "seenIn" to watch.seenIn,
        "suspended" to watch.suspended,
        "reason" to watch.reason?.id,
        "shownIn" to watch.shownIn,
      )
    },
    "interruptions" to interruptions.map { it.toMap() + ("subject" to it.subject) },
  ),
).toString()

/**
 * Reads the stored state. A damaged text gives a watchdog without watches, until the app is opened and arms it anew.
 */
fun watchdogOf(text: String?): Watchdog {
  if (text == null) return Watchdog()
  return try {
    val json = JSONObject(text)
    Watchdog(
      watches = json.getJSONObject("watches").let { all -> all.keys().asSequence().associateWith { watchOf(all.getJSONObject(it)) } },
      interruptions = json.getJSONArray("interruptions").objects().map(::interruptionOf),
    )
  } catch (_: JSONException) {
    Watchdog()
  }
}

private fun watchOf(json: JSONObject) = Watch(
  consentId = json.getString("consentId"),
  tripId = json.textOrNull("tripId"),
  dutyId = json.textOrNull("dutyId"),
  texts = json.getJSONObject("texts").let { texts -> texts.keys().asSequence().associateWith(texts::getString) },
  expiresAt = json.getLong("expiresAt"),
  lastsMs = json.getLong("lastsMs"),
  since = json.getLong("since"),
  countedIn = json.getInt("countedIn"),
  seenIn = json.getInt("seenIn"),
  suspended = json.getBoolean("suspended"),
  reason = Reason.of(json.textOrNull("reason")),
  shownIn = if (json.isNull("shownIn")) null else json.getInt("shownIn"),
)

private fun interruptionOf(json: JSONObject) = Interruption(
  subject = json.getString("subject"),
  id = json.getString("id"),
  atMs = json.getLong("atMs"),
  reason = Reason.of(json.getString("reason")) ?: throw JSONException("Unknown reason"),
  dutyId = json.textOrNull("dutyId"),
  tripId = json.textOrNull("tripId"),
)

fun JSONObject.textOrNull(key: String): String? = if (isNull(key)) null else getString(key)

fun JSONArray.objects() = (0 until length()).map(::getJSONObject)
