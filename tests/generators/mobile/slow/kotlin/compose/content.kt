package android.content

interface SharedPreferences {
    interface Editor { fun putString(key: String, value: String): Editor; fun apply() }
    fun getString(key: String, fallback: String?): String?
    fun edit(): Editor
}
open class Context(val texts: MutableMap<String, String> = mutableMapOf()) {
    fun getSharedPreferences(name: String, mode: Int): SharedPreferences = Stored(texts)
    companion object { const val MODE_PRIVATE = 0 }
}
private class Stored(val texts: MutableMap<String, String>) : SharedPreferences, SharedPreferences.Editor {
    override fun getString(key: String, fallback: String?) = texts[key] ?: fallback
    override fun edit() = this
    override fun putString(key: String, value: String) = also { texts[key] = value }
    override fun apply() {}
}
