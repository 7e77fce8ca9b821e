package androidx.activity.result

import android.content.Intent
import android.content.IntentSender
import android.os.Parcel
import android.os.Parcelable

class ActivityResult(val resultCode: Int, val data: Intent?) : Parcelable {
  override fun describeContents() = 0

  override fun writeToParcel(parcel: Parcel, flags: Int) = throw UnsupportedOperationException()
}

abstract class IntentSenderRequest : Parcelable {
  abstract val intentSender: IntentSender
  abstract val fillInIntent: Intent?
  abstract val flagsMask: Int
  abstract val flagsValues: Int
}

fun interface ActivityResultCallback<Result> {
  fun onActivityResult(result: Result)
}
