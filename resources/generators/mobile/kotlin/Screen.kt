//
// <%screen.name%>.kt
// <%screen.purpose|comment%>
//

package <%package%>.screens

import androidx.compose.foundation.layout.*
import androidx.compose.foundation.lazy.LazyColumn
import androidx.compose.foundation.lazy.items
import androidx.compose.material3.*
import androidx.compose.runtime.*
import androidx.compose.ui.Alignment
import androidx.compose.ui.Modifier
import androidx.compose.ui.unit.dp
import <%package%>.AppService
%% if models
import <%package%>.models.*
%% end

@Composable
fun <%screen.name%>(
    onNavigate: (String) -> Unit = {}
) {
    var isLoading by remember { mutableStateOf(false) }
%% for model in lists
    var <%model.list%> by remember { mutableStateOf<List<<%model.name%>>>(emptyList()) }
%% end
    // __LLM_STATE_VARIABLES__

%% if lists
    LaunchedEffect(Unit) {
%% for model in lists
        <%model.list%> = AppService.getAll<%model.plural%>()
%% end
    }

%% end
%% for link in links
    val navigateTo<%link.name%>: () -> Unit = {
        onNavigate("<%link.route%>")
    }

%% end
    Column(
        modifier = Modifier
            .fillMaxSize()
            .padding(16.dp),
        verticalArrangement = Arrangement.spacedBy(16.dp)
    ) {
        /* __LLM_BUILD_METHOD__
           Screen: <%screen.name%>
           Purpose: <%screen.purpose|comment%>
           UI Elements: <%screen.elementsText|comment%>

           IMPORTANT: Only use these AppService methods (do NOT invent new methods):
%% for model in models
           - AppService.getAll<%model.plural%>() -> List<<%model.name%>>
           - AppService.save<%model.name%>(item: <%model.name%>)
           - AppService.update<%model.name%>(item: <%model.name%>)
           - AppService.delete<%model.name%>(item: <%model.name%>)
%% end
           - AppService.getCurrentDate() -> String
           - AppService.isToday(date: String) -> Boolean

           CRITICAL RULES - FOLLOW EXACTLY:
           1. AppService.getAll*() returns List<T>, NOT Flow<T>
              - CORRECT: productList = AppService.getAllProducts()
              - WRONG: AppService.getAllProducts().collect { } // .collect is for Flow only!

           2. NUMBER FIELDS are Int, NOT Float or Double:
              - Use mutableStateOf(0), NOT mutableStateOf(0f)
              - Use .toIntOrNull() ?: 0 for parsing, NOT .toFloatOrNull()

           3. NULLABLE STRINGS need safe calls:
              - CORRECT: Text(item.notes ?: "")
              - CORRECT: item.notes?.contains(query) == true
              - WRONG: item.notes.contains(query) // crashes on null!

           4. Use var (NOT val) for mutable state that changes

           5. SIMPLE LazyColumn ONLY - Do NOT use complex grouping:
              - CORRECT: LazyColumn { items(list) { item -> Card { Text(item.title) } } }
              - WRONG: the entries of a groupBy, or a LazyColumn inside a LazyColumn

           6. DO NOT USE these (they require experimental APIs or complex setup):
              - ExposedDropdownMenu, ExposedDropdownMenuBox
              - DatePicker, DatePickerDialog
              - Calendar (use LocalDate.now().toString())
              - rememberDatePickerState
              - Checkbox with a label parameter
              Use simple TextField for all inputs instead!

           7. For date fields, use simple TextField:
              var date by remember { mutableStateOf(LocalDate.now().toString()) }
              TextField(value = date, onValueChange = { date = it }, label = { Text("Date (YYYY-MM-DD)") })

           8. CHECKBOX WITH LABEL - Checkbox does NOT have a label or trailing lambda:
              - WRONG: Checkbox(checked = done, onCheckedChange = { done = it }, label = { Text("Done") })
              - WRONG: Checkbox(checked = done, onCheckedChange = { done = it }) { Text("Done") }
              - CORRECT:
              Row(verticalAlignment = Alignment.CenterVertically) {
                  Checkbox(checked = done, onCheckedChange = { done = it })
                  Spacer(modifier = Modifier.width(8.dp))
                  Text("Done")
              }

           9. CARD ELEVATION in Material3:
              - WRONG: Card(elevation = 4.dp)
              - CORRECT: Card(elevation = CardDefaults.cardElevation(defaultElevation = 4.dp))

           10. COLUMN/ROW PADDING - use Modifier, not padding parameter:
              - CORRECT: Column(modifier = Modifier.padding(16.dp))

           Build the UI using:
           - State variables already loaded in LaunchedEffect above
           - The available AppService methods listed above (NO OTHER METHODS)
           - Material 3 components (Text, Button, TextField, Card, LazyColumn)

           MATERIAL 3 TYPOGRAPHY (use these, NOT Material 2 styles):
           - displayLarge, displayMedium, displaySmall
           - headlineLarge, headlineMedium, headlineSmall
           - titleLarge, titleMedium, titleSmall
           - bodyLarge, bodyMedium, bodySmall
           - labelLarge, labelMedium, labelSmall
           DO NOT use: caption, subtitle1, subtitle2, body1, body2, h1-h6, button, overline

           KOTLIN COLLECTIONS:
           - Use List<T> (NOT Array<T>) for collections
           - Use emptyList() (NOT emptyArray())
           - Use listOf() (NOT arrayOf())
           - Use .toList() (NOT .toTypedArray())
        */
        Text(
            text = "<%label%>",
            style = MaterialTheme.typography.headlineMedium
        )
        // Replace with actual implementation
    }
}
