package sa.kelto.tracking

import java.util.UUID

/**
 * Why tracking stopped, the gravest first. `isSymptom`: it may merely follow from another reason, or from a stop by the
 * app itself.
 */
enum class Reason(val id: String, val isSymptom: Boolean = false) {
  REBOOTED("rebooted"),
  PERMISSION("permission_revoked"),
  APPROXIMATE("approximate_location"),
  NOTIFICATIONS("notification_disabled"),
  LOCATION("location_disabled"),
  RESTRICTED("background_restricted"),
  SERVICE("service_stopped", isSymptom = true),
  NOTICE("foreground_notice_missing", isSymptom = true),
  STALE("updates_stale", isSymptom = true);

  companion object {
    fun of(id: String?): Reason? = entries.find { it.id == id }
  }
}

enum class LocationAccess { NONE, APPROXIMATE, PRECISE }

/** What the watchdog needs to know of the phone at one moment. */
data class PhoneState(
  val now: Moment,
  /** How often the phone has been started. */
  val boot: Int,
  val location: LocationAccess = LocationAccess.PRECISE,
  val backgroundLocation: Boolean = true,
  val notifications: Boolean = true,
  val locationOn: Boolean = true,
  val restricted: Boolean = false,
  val serviceRuns: Boolean = true,
  val noticeShows: Boolean = true,
  /** When JavaScript last took in what was recorded, by elapsed time. */
  val aliveAt: Long = 0,
  /** Since when positions must come, by elapsed time; null while parked or asleep, when few or none do. */
  val fixesDueSince: Long? = null,
)

/** The watch over one driver's tracking. */
data class Watch(
  val consentId: String,
  val tripId: String?,
  val dutyId: String?,
  /** The notice's texts in the driver's language: `channel`, `title` and one for each reason. */
  val texts: Map<String, String>,
  val expiresAt: Long,
  /** How long the watch lasts from `since` on, which is elapsed time, because people can set the clock. */
  val lastsMs: Long,
  val since: Long,
  /** The number of the phone's start from which the elapsed time `since` counts. */
  val countedIn: Int,
  /** The number of the phone's start (`PhoneState.boot`) in which the driver last saw the app. */
  val seenIn: Int,
  val suspended: Boolean = false,
  /** Why tracking is interrupted, as the driver is told; null while nothing is wrong. */
  val reason: Reason? = null,
  /** The number of the phone's start in which this reason's notice was shown: a restart takes all notices away. */
  val shownIn: Int? = null,
)

data class Interruption(
  val subject: String,
  val id: String,
  val atMs: Long,
  val reason: Reason,
  val dutyId: String?,
  val tripId: String?,
) {
  fun toMap(): Map<String, Any?> =
    mapOf("id" to id, "atMs" to atMs, "reason" to reason.id, "dutyId" to dutyId, "tripId" to tripId)
}

/**
 * All watches, by driver, and the interruptions that JavaScript hasn't acknowledged yet. Each function that changes
 * something returns the next state.
 */
data class Watchdog(
  val watches: Map<String, Watch> = emptyMap(),
  val interruptions: List<Interruption> = emptyList(),
) {
  fun arm(
    subject: String,
    consentId: String,
    expiresAt: Long,
    tripId: String?,
    dutyId: String?,
    texts: Map<String, String>,
    phone: PhoneState,
  ): Watchdog {
    val (wall, elapsed) = phone.now
    return keep(
      subject,
      Watch(
        consentId, tripId, dutyId, texts, expiresAt,
        lastsMs = expiresAt - wall, since = elapsed, countedIn = phone.boot, seenIn = phone.boot,
      ),
    )
  }

  fun inspect(phone: PhoneState): Watchdog =
    watches.keys.fold(expire(phone)) { watchdog, subject -> watchdog.inspect(subject, phone) }

  fun inspect(subject: String, phone: PhoneState): Watchdog {
    val current = expire(phone)
    val watch = current.watches[subject] ?: return current
    if (watch.suspended) return current
    val found = trouble(watch, phone)
    return when {
      found == watch.reason -> current
      found == null -> current.keep(subject, watch.copy(reason = null))
      // A driver who was told of the restart isn't told as well that nothing has run since then.
      watch.reason == Reason.REBOOTED && found.isSymptom -> current
      else -> current.tell(subject, watch, found, phone)
    }
  }

  /**
   * Tells the driver why the app itself had to stop tracking, and checks nothing more. A symptom doesn't count as the
   * reason, since the stop has caused it.
   */
  fun suspend(subject: String, phone: PhoneState): Watchdog {
    val current = expire(phone)
    val watch = current.watches[subject] ?: return current
    if (watch.suspended) return current
    val cause = trouble(watch, phone)?.takeUnless { it.isSymptom }
    val reason = cause ?: watch.reason ?: Reason.SERVICE
    val suspended = watch.copy(suspended = true)
    return if (reason == watch.reason) current.keep(subject, suspended)
    else current.tell(subject, suspended, reason, phone)
  }

  /**
   * Ends the driver's watch, or all watches without a `subject`. If tracking has ended early because the clock was set
   * forward, the driver is told, since he believes that the shift goes on.
   */
  fun clear(subject: String?, phone: PhoneState): Watchdog {
    val ended = watches.filterKeys { subject == null || it == subject }
    return ended.entries.fold(copy(watches = watches - ended.keys)) { watchdog, (driver, watch) ->
      if (!isCutShort(watch, phone)) watchdog
      else watchdog.tell(driver, watch.copy(suspended = true), Reason.SERVICE, phone)
    }
  }

  /** Ends all watches but those of interrupted tracking, since their notices must stay. */
  fun clearOrphaned(): Watchdog = copy(watches = watches.filterValues { it.suspended })

  /** Ends the watch over this consent or, where it is unknown, this duty; never one that came later. */
  fun clearEnded(subject: String, dutyId: String?, consentId: String?): Watchdog {
    val watch = watches[subject] ?: return this
    val ended = if (consentId != null) watch.consentId == consentId else dutyId != null && watch.dutyId == dutyId
    return if (ended) copy(watches = watches - subject) else this
  }

  /**
   * Notes that the driver sees the app. Looks for a restart first, since the driver may open the app before Android
   * tells of the restart.
   */
  fun seen(phone: PhoneState): Watchdog {
    val restarted = watches.values.any { it.seenIn != phone.boot }
    val current = if (restarted) inspect(phone) else expire(phone)
    return current.copy(watches = current.watches.mapValues { it.value.copy(seenIn = phone.boot) })
  }

  fun needsForeground(subject: String, consentId: String, phone: PhoneState): Boolean =
    watches[subject]?.let { it.consentId == consentId && it.seenIn != phone.boot } ?: false

  /** Notes that the notices of these drivers were shown, since a driver who swipes one away isn't to see it again. */
  fun shown(subjects: Set<String>, boot: Int?): Watchdog =
    copy(watches = watches.mapValues { (subject, watch) -> if (subject in subjects) watch.copy(shownIn = boot) else watch })

  fun purge(subject: String): Watchdog = copy(interruptions = interruptions.filter { it.subject != subject })

  fun acknowledge(subject: String, id: String): Watchdog =
    copy(interruptions = interruptions.filterNot { it.subject == subject && it.id == id })

  /** When to look again, by elapsed time; null when there is nothing to wait for. */
  fun nextLook(phone: PhoneState): Long? = watches.values.mapNotNull { watch ->
    val left = left(watch, phone)
    when {
      !watch.suspended -> minOf(left, LOOK_EVERY_MS)
      // A suspended watch has nothing left to check, but its notice must go away at its end.
      else -> left
    }
  }.minOrNull()?.let { phone.now.elapsed + it }

  private fun keep(subject: String, watch: Watch) = copy(watches = watches + (subject to watch))

  private fun tell(subject: String, watch: Watch, reason: Reason, phone: PhoneState): Watchdog {
    val id = UUID.randomUUID().toString()
    val interruption = Interruption(subject, id, phone.now.wall, reason, watch.dutyId, watch.tripId)
    return keep(subject, watch.copy(reason = reason, shownIn = null))
      .copy(interruptions = (interruptions + interruption).takeLast(KEPT_INTERRUPTIONS))
  }

  /**
   * Drops the watches whose time is over. Elapsed time begins anew with each start of the phone, so from there on a
   * watch may last its whole length once more at most.
   */
  private fun expire(phone: PhoneState): Watchdog {
    val kept = watches
      .mapValues { (_, watch) ->
        if (watch.countedIn == phone.boot) watch else watch.copy(since = 0, countedIn = phone.boot)
      }
      .filterValues { left(it, phone) > 0 }
    return if (kept == watches) this else copy(watches = kept)
  }

  companion object {
    const val LOOK_EVERY_MS = 15 * 60_000L
    const val STALE_MS = 10 * 60_000L

    /** How many interruptions are kept, since those of drivers who never sign in again would pile up. */
    const val KEPT_INTERRUPTIONS = 50

    /**
     * How much time an early end must have cost for the driver to be told: phones correct their clocks by seconds all
     * the time, and a shift's last half hour matters little.
     */
    const val CUT_SHORT_MS = 30 * 60_000L

    /**
     * How long a watch still lasts. After a restart of the phone the clock counts as well, since elapsed time began
     * anew.
     */
    private fun left(watch: Watch, phone: PhoneState): Long {
      val byElapsed = watch.since + watch.lastsMs - phone.now.elapsed
      return if (watch.since > 0) byElapsed else minOf(watch.expiresAt - phone.now.wall, byElapsed)
    }

    private fun isCutShort(watch: Watch, phone: PhoneState): Boolean =
      watch.reason == null && watch.expiresAt <= phone.now.wall && left(watch, phone) > CUT_SHORT_MS

    /**
     * The gravest trouble; null if there is none. A trip that is shared alone needs neither the permission for precise
     * positions nor the one for "all the time".
     */
    private fun trouble(watch: Watch, phone: PhoneState): Reason? {
      val onDuty = watch.dutyId != null
      val silentSince = phone.fixesDueSince?.let { maxOf(it, phone.aliveAt) }
      return when {
        watch.seenIn != phone.boot -> Reason.REBOOTED
        phone.location == LocationAccess.NONE -> Reason.PERMISSION
        onDuty && !phone.backgroundLocation -> Reason.PERMISSION
        onDuty && phone.location == LocationAccess.APPROXIMATE -> Reason.APPROXIMATE
        !phone.notifications -> Reason.NOTIFICATIONS
        !phone.locationOn -> Reason.LOCATION
        phone.restricted -> Reason.RESTRICTED
        !phone.serviceRuns -> Reason.SERVICE
        !phone.noticeShows -> Reason.NOTICE
        silentSince != null && phone.now.elapsed - silentSince >= STALE_MS -> Reason.STALE
        else -> null
      }
    }
  }
}
