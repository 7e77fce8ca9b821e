package sa.kelto.tracking

/** Now, on both of the phone's clocks: people set the one, the other only ever runs on. In ms. */
data class Moment(val wall: Long, val elapsed: Long)
