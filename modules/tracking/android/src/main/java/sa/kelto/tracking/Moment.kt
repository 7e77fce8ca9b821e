package sa.kelto.tracking

/**
 * Now, in ms, on both of the phone's clocks: `wall` is the time of day, which people can set, and `elapsed` counts from
 * the phone's start and only ever runs on.
 */
data class Moment(val wall: Long, val elapsed: Long)
