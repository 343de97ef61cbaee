package android.content

interface SharedPreferences {
    interface Editor { fun putString(key: String, value: String): Editor; fun apply() }
    fun getString(key: String, fallback: String?): String?
    fun edit(): Editor
}
open class Context {
    fun getSharedPreferences(name: String, mode: Int): SharedPreferences = TODO()
    companion object { const val MODE_PRIVATE = 0 }
}
