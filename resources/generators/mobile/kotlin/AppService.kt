//
// AppService.kt
// Business logic service
//

package <%package%>
%% if hasEntities
import <%package%>.models.*
%% end
import java.time.LocalDate

/**
 * AppService - Central business logic for the app
 *
 * All business logic methods are in this singleton object.
 * UI composables should call these methods and not implement logic directly.
 */
object AppService {
%% for model in models
    // In-memory storage for <%model.name%>
    private val _<%model.list%> = mutableListOf<<%model.name%>>()

    // Get all items
    fun getAll<%model.plural%>(): List<<%model.name%>> = _<%model.list%>.toList()

    // Save a new item
    fun save<%model.name%>(item: <%model.name%>) {
        _<%model.list%>.add(item)
    }

    // Update an existing item
    fun update<%model.name%>(item: <%model.name%>) {
        val index = _<%model.list%>.indexOfFirst { it.<%model.identity%> == item.<%model.identity%> }
        if (index != -1) {
            _<%model.list%>[index] = item
        }
    }

    // Delete an item
    fun delete<%model.name%>(item: <%model.name%>) {
        _<%model.list%>.remove(item)
    }

%% end
    // Utility methods
    fun getCurrentDate(): String = LocalDate.now().toString()

    fun isToday(date: String): Boolean = date == getCurrentDate()
}
