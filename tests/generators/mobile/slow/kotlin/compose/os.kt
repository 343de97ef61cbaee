package android.os

class Bundle { fun getString(key: String): String? = null }
object Build {
    object VERSION { val SDK_INT = 34 }
    object VERSION_CODES { const val S = 31 }
}
