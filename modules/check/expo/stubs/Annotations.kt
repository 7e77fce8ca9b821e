package androidx.annotation

import kotlin.reflect.KClass

annotation class ColorInt
annotation class MainThread
annotation class NonNull
annotation class Nullable
annotation class OptIn(vararg val markerClass: KClass<out Annotation>)
annotation class RequiresApi(val value: Int)
annotation class UiThread
