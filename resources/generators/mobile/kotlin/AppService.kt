package <%package%>

%% if models
import android.content.Context
import android.content.SharedPreferences
import com.google.gson.GsonBuilder
import com.google.gson.JsonParseException
%% for model in models
import <%package%>.models.<%model.name%>
%% end
%% end
import java.time.LocalDate

/** The app's records and what it does with them. Screens call it, and keep only what they show. */
object AppService {
%% if models
    // A speed over no time is infinite, and still to be stored.
    private val gson = GsonBuilder().serializeSpecialFloatingPointValues().create()
    private var storage: SharedPreferences? = null

%% for model in models
    private val <%model.list%> = mutableListOf<<%model.name%>>()
%% end

    /** Reads the records of earlier runs. Called when the app starts. */
    fun load(context: Context) {
        if (storage != null) return
        storage = context.getSharedPreferences("records", Context.MODE_PRIVATE)
%% for model in models
        <%model.list%>.addAll(stored("<%model.name%>", Array<<%model.name%>>::class.java))
%% end
    }

    private fun <T> stored(name: String, type: Class<Array<T>>): List<T> {
        val text = storage?.getString(name, null) ?: return emptyList()
        return try {
            gson.fromJson(text, type).toList()
        } catch (error: JsonParseException) {
            // Kept aside, since the next change writes over it.
            store("$name that can't be read", text)
            emptyList()
        }
    }

    private fun store(name: String, text: String) {
        storage?.edit()?.putString(name, text)?.apply()
    }

%% for model in models
    fun getAll<%model.plural%>(): List<<%model.name%>> = <%model.list%>.toList()

    fun save<%model.name%>(item: <%model.name%>) {
        <%model.list%>.add(item)
        store("<%model.name%>", gson.toJson(<%model.list%>))
    }

    fun update<%model.name%>(item: <%model.name%>) {
        <%model.list%>.replaceAll { if (it.<%model.identity%> == item.<%model.identity%>) item else it }
        store("<%model.name%>", gson.toJson(<%model.list%>))
    }

    fun delete<%model.name%>(item: <%model.name%>) {
        <%model.list%>.removeAll { it.<%model.identity%> == item.<%model.identity%> }
        store("<%model.name%>", gson.toJson(<%model.list%>))
    }

%% end
%% end
    fun getCurrentDate(): String = LocalDate.now().toString()

    fun isToday(date: String): Boolean = date == getCurrentDate()
}
