package <%package%>.navigation

import androidx.compose.foundation.layout.padding
import androidx.compose.material.icons.Icons
import androidx.compose.material.icons.filled.Home
import androidx.compose.material3.Icon
import androidx.compose.material3.NavigationBar
import androidx.compose.material3.NavigationBarItem
import androidx.compose.material3.Scaffold
import androidx.compose.material3.Text
import androidx.compose.runtime.Composable
%% if hasItems
import androidx.compose.runtime.LaunchedEffect
%% end
import androidx.compose.runtime.getValue
%% if hasItems
import androidx.compose.runtime.remember
%% end
import androidx.compose.ui.Modifier
import androidx.navigation.compose.NavHost
import androidx.navigation.compose.composable
import androidx.navigation.compose.currentBackStackEntryAsState
import androidx.navigation.compose.rememberNavController
%% if hasItems
import androidx.navigation.navArgument
import <%package%>.AppService
%% end
%% for screen in screens
import <%package%>.screens.<%screen.name%>
%% end

@Composable
fun AppNavigation() {
    val navController = rememberNavController()
    val navBackStackEntry by navController.currentBackStackEntryAsState()
    val currentRoute = navBackStackEntry?.destination?.route

    // If the screen is already open, go back to it. Otherwise, the Back button would lead to a saved form.
    val onNavigate: (String) -> Unit = { route ->
        if (!navController.popBackStack(route, inclusive = false)) navController.navigate(route)
    }

    Scaffold(
        bottomBar = {
%% if hasTabs
            NavigationBar {
%% for tab in tabs
                NavigationBarItem(
                    icon = { Icon(Icons.Default.Home, contentDescription = null) },
                    label = { Text("<%tab.label|kotlin%>") },
                    selected = currentRoute == "<%tab.route%>",
                    onClick = {
                        navController.navigate("<%tab.route%>") {
                            popUpTo(navController.graph.startDestinationId)
                            launchSingleTop = true
                        }
                    }
                )
%% end
            }
%% end
        }
    ) { innerPadding ->
        NavHost(
            navController = navController,
            startDestination = "<%start%>",
            modifier = Modifier.padding(innerPadding)
        ) {
%% for screen in screens
%% if screen.item
            composable(
                "<%screen.route%>?id={id}",
                arguments = listOf(navArgument("id") { nullable = true })
            ) { entry ->
                val id = entry.arguments?.getString("id")
                val item = remember(id) { AppService.getAll<%screen.item.plural%>().find { it.<%screen.item.identity%> == id } }
                // Go back if the item was deleted on another screen.
                if (id != null && item == null) {
                    LaunchedEffect(id) { navController.popBackStack() }
                    return@composable
                }
%% else
            composable("<%screen.route%>") {
%% end
                <%screen.name%>(
%% for parameter in screen.parameters join ","
                    <%parameter.name%> = <%parameter.argument%>
%% end
                )
            }
%% end
        }
    }
}
