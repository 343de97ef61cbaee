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
%% for model in imported
import <%package%>.models.<%model%>
%% end

/** <%screen.purpose|comment%> */
@Composable
%% if parameters
fun <%screen.name%>(
%% for parameter in parameters join ","
    <%parameter.name%>: <%parameter.type%> = <%parameter.default%>
%% end
) {
%% else
fun <%screen.name%>() {
%% end
    var isLoading by remember { mutableStateOf(false) }
%% for model in lists
    var <%model.list%> by remember { mutableStateOf<List<<%model.name%>>>(emptyList()) }
%% end

%% if lists
    LaunchedEffect(Unit) {
%% for model in lists
        <%model.list%> = AppService.getAll<%model.plural%>()
%% end
    }

%% end
%% for link in links
%% if link.item
    val navigateTo<%link.name%>: (<%link.item.name%>?) -> Unit = { item ->
        onNavigate(if (item == null) "<%link.route%>" else "<%link.route%>?id=${item.<%link.item.identity%>}")
    }
%% else
    val navigateTo<%link.name%>: () -> Unit = {
        onNavigate("<%link.route%>")
    }
%% end

%% end
    Column(
        modifier = Modifier
            .fillMaxSize()
            .padding(16.dp),
        verticalArrangement = Arrangement.spacedBy(16.dp)
    ) {
        // __LLM_BUILD_METHOD__
        Text(
            text = "<%label|kotlin%>",
            style = MaterialTheme.typography.headlineMedium
        )
    }
}
