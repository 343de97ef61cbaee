package <%package%>

%% if models
import android.content.Context
import android.content.SharedPreferences
import com.google.gson.GsonBuilder
import com.google.gson.JsonArray
import com.google.gson.JsonElement
import com.google.gson.JsonObject
import com.google.gson.JsonParser
import com.google.gson.JsonPrimitive
%% for model in models
import <%package%>.models.<%model.name%>
%% end
%% end
import java.text.DecimalFormatSymbols
import java.time.LocalDate
import java.time.LocalDateTime
import java.time.format.DateTimeParseException

/** The app's records and what it does with them. Screens call it, and keep only what they show. */
object AppService {
%% if models
    // A speed over no time is infinite, and still to be stored.
    private val gson = GsonBuilder().serializeSpecialFloatingPointValues().create()
    private var storage: SharedPreferences? = null

%% for model in models
    private val <%model.list%> = mutableListOf<<%model.name%>>()
%% end

    /** The field that has a model's name: where a text was stored before it referred to an item, it is that item's name. */
    private val names = mapOf<Class<*>?, String>(
%% for model in models
%% if model.nameField
        <%model.name%>::class.java to "<%model.nameField%>",
%% end
%% end
    )

    /** Reads the records of earlier runs. Called when the app starts. */
    fun load(context: Context) {
        if (storage != null) return
        storage = context.getSharedPreferences("records", Context.MODE_PRIVATE)
%% for model in models
        <%model.list%>.addAll(stored("<%model.key%>", <%model.name%>::class.java))
%% end
    }

    /** What an earlier version of the app has stored may lack a field. The model's own value then stands there. */
    private fun <T> stored(name: String, type: Class<T>): List<T> {
        val text = storage?.getString(name, null) ?: return emptyList()
        return try {
            val records =
                JsonParser.parseString(text).asJsonArray.map { gson.fromJson(withFitting(it.asJsonObject, type), type) }
            if (!isKept(JsonParser.parseString(text), gson.toJsonTree(records))) store("$name until ${LocalDateTime.now()}", text)
            // Tomorrow another day would be filled in, and a copy would no longer equal its item.
            store(name, gson.toJson(records))
            records
        } catch (error: RuntimeException) {
            // Kept aside, since the next change writes over it.
            store("$name that can't be read", text)
            emptyList()
        }
    }

    /** Whether each stored value is still there once it has been read. */
    private fun isKept(stored: JsonElement, read: JsonElement?): Boolean = when {
        stored is JsonObject && read is JsonObject -> stored.entrySet().all { (name, value) -> isKept(value, read[name]) }
        stored is JsonArray && read is JsonArray ->
            stored.size() == read.size() && stored.zip(read).all { (before, now) -> isKept(before, now) }
        else -> stored == read
    }

    /** The record with its values as the fields take them now, and without those that don't fit. */
    private fun <T> withFitting(record: JsonObject, type: Class<T>): JsonObject {
        val fitting = JsonObject()
        for ((name, value) in record.entrySet()) {
            val fieldType = type.declaredFields.find { it.name == name }?.type
            val nameField = names[fieldType]
            val converted = when {
                fieldType == String::class.java -> JsonPrimitive(textOf(value) ?: continue)
                nameField != null && value is JsonPrimitive -> JsonObject().apply { add(nameField, value) }
                else -> value
            }
            val alone = JsonObject().apply { add(name, converted) }
            try {
                gson.fromJson(alone, type)
                fitting.add(name, converted)
            } catch (error: RuntimeException) {
                continue
            }
        }
        return fitting
    }

    /** An item that was referred to gives its name. */
    private fun textOf(value: JsonElement): String? = when {
        value is JsonObject ->
            value.entrySet().firstOrNull { (name, part) -> name != "id" && part is JsonPrimitive && part.isString }?.value?.asString
        value !is JsonPrimitive -> null
        value.isNumber -> value.asString.removeSuffix(".0")
        else -> value.asString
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
    /** It holds copies, which change with the item. */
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
    fun getCurrentDate(): String = LocalDate.now().toString()

    fun isToday(date: String): Boolean = date.take(10) == getCurrentDate()

    /** Reads "2026-12-31T08:15", and "2026-12-31" as its first moment. What is no date counts as now. */
    fun toDateTime(date: String): LocalDateTime = try {
        if ('T' in date) LocalDateTime.parse(date) else LocalDate.parse(date).atStartOfDay()
    } catch (error: DateTimeParseException) {
        LocalDateTime.now()
    }

    /** A number for a text field: 1250.5, or 1250,5 where people write it so. */
    fun toText(number: Double?): String {
        if (number == null || !number.isFinite()) return ""
        return number.toBigDecimal().stripTrailingZeros().toPlainString().replace('.', decimalSeparator())
    }

    /** The number in a text field, also when it was typed as 1,250; null when it is none. */
    fun toNumber(text: String): Double? {
        val separator = decimalSeparator()
        val other = if (separator == ',') '.' else ','
        val betweenThousands = Regex("""(?<!^0)[$other\s'](?=\d{3}(\D|$))""")
        return text.trim().replace(betweenThousands, "").replace(separator, '.').replace(',', '.').toDoubleOrNull()
    }

    private fun decimalSeparator(): Char = DecimalFormatSymbols.getInstance().decimalSeparator
}
