package <%package%>

%% if models
import android.content.Context
import android.content.SharedPreferences
import com.google.gson.GsonBuilder
import com.google.gson.JsonArray
import com.google.gson.JsonElement
import com.google.gson.JsonObject
import com.google.gson.JsonParser
%% for model in models
import <%package%>.models.<%model.name%>
%% end
%% end
import java.text.DecimalFormatSymbols
import java.time.LocalDate
import java.time.LocalDateTime
import java.time.format.DateTimeParseException

/** Stores the app's data. Screens call these functions instead of changing the data themselves. */
object AppService {
%% if models
    // By default, Gson can't serialize infinite values, such as the result of dividing by zero.
    private val gson = GsonBuilder().serializeSpecialFloatingPointValues().create()
    private var storage: SharedPreferences? = null

%% for model in models
    private val <%model.list%> = mutableListOf<<%model.name%>>()
%% end

    /** Loads the stored data. Call this once, when the app starts. */
    fun load(context: Context) {
        if (storage != null) return
        storage = context.getSharedPreferences("records", Context.MODE_PRIVATE)
%% for model in models
        <%model.list%>.addAll(stored("<%model.key%>", <%model.name%>::class.java))
%% end
    }

    /** Reads stored records. Fields that an earlier version of the app didn't have get their default values. */
    private fun <T> stored(name: String, type: Class<T>): List<T> {
        val text = storage?.getString(name, null) ?: return emptyList()
        return try {
            val records = JsonParser.parseString(text).asJsonArray.map { gson.fromJson(it, type) }
            if (!isKept(JsonParser.parseString(text), gson.toJsonTree(records))) store("$name until ${LocalDateTime.now()}", text)
            // Save the defaults as well. Otherwise, a default date would change every day.
            store(name, gson.toJson(records))
            records
        } catch (error: RuntimeException) {
            // Back up the data, because the next change would overwrite it.
            store("$name that can't be read", text)
            emptyList()
        }
    }

    /** Returns whether all stored values were parsed without data loss. */
    private fun isKept(stored: JsonElement, read: JsonElement?): Boolean = when {
        stored is JsonObject && read is JsonObject -> stored.entrySet().all { (name, value) -> isKept(value, read[name]) }
        stored is JsonArray && read is JsonArray ->
            stored.size() == read.size() && stored.zip(read).all { (before, now) -> isKept(before, now) }
        else -> stored == read
    }

    private fun store(name: String, text: String) {
        storage?.edit()?.putString(name, text)?.apply()
    }

%% for model in models
    fun getAll<%model.plural%>(): List<<%model.name%>> = <%model.list%>.toList()

    fun save<%model.name%>(item: <%model.name%>) {
        <%model.list%>.add(item)
        store("<%model.key%>", gson.toJson(<%model.list%>))
    }

    fun update<%model.name%>(item: <%model.name%>) {
        <%model.list%>.replaceAll { if (it.<%model.identity%> == item.<%model.identity%>) item else it }
        store("<%model.key%>", gson.toJson(<%model.list%>))
%% for holder in model.holders
        <%holder.list%>.replaceAll { it.with(item) }
        store("<%holder.key%>", gson.toJson(<%holder.list%>))
%% end
    }

%% for holder in model.holders
    /** Updates the copies of an item in another record. */
    private fun <%holder.name%>.with(item: <%model.name%>): <%holder.name%> = copy(
%% for field in holder.fields join ","
        <%field.name%> = <%field.value%>
%% end
    )

%% end
    fun delete<%model.name%>(item: <%model.name%>) {
        <%model.list%>.removeAll { it.<%model.identity%> == item.<%model.identity%> }
        store("<%model.key%>", gson.toJson(<%model.list%>))
    }

%% end
%% end
    /** Returns today's date, such as "2026-12-31". */
    fun getCurrentDate(): String = LocalDate.now().toString()

    fun isToday(date: String): Boolean = date.take(10) == getCurrentDate()

    /** Parses "2026-12-31T08:15" or "2026-12-31", which becomes midnight. An invalid date becomes the current time. */
    fun toDateTime(date: String): LocalDateTime = try {
        if ('T' in date) LocalDateTime.parse(date) else LocalDate.parse(date).atStartOfDay()
    } catch (error: DateTimeParseException) {
        LocalDateTime.now()
    }

    /** Formats a number for a text field with the user's decimal separator: 1250.5 or 1250,5. */
    fun toText(number: Double?): String {
        if (number == null || !number.isFinite()) return ""
        return number.toBigDecimal().stripTrailingZeros().toPlainString().replace('.', decimalSeparator())
    }

    /** Parses a number from a text field, with or without thousands separators. Returns null if it isn't a number. */
    fun toNumber(text: String): Double? {
        val separator = decimalSeparator()
        val other = if (separator == ',') '.' else ','
        val betweenThousands = Regex("""(?<!^0)[$other\s'](?=\d{3}(\D|$))""")
        return text.trim().replace(betweenThousands, "").replace(separator, '.').replace(',', '.').toDoubleOrNull()
    }

    private fun decimalSeparator(): Char = DecimalFormatSymbols.getInstance().decimalSeparator
}
