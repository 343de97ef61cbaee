//
// AppNavigation.kt
// Navigation graph with bottom navigation
//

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
import androidx.compose.runtime.getValue
import androidx.compose.ui.Modifier
import androidx.navigation.compose.NavHost
import androidx.navigation.compose.composable
import androidx.navigation.compose.currentBackStackEntryAsState
import androidx.navigation.compose.rememberNavController
%% for screen in screens
import <%package%>.screens.<%screen.name%>
%% end

@Composable
fun AppNavigation() {
    val navController = rememberNavController()
    val navBackStackEntry by navController.currentBackStackEntryAsState()
    val currentRoute = navBackStackEntry?.destination?.route

    Scaffold(
        bottomBar = {
            NavigationBar {
%% for screen in screens
                NavigationBarItem(
                    icon = { Icon(Icons.Default.Home, contentDescription = "<%screen.label%>") },
                    label = { Text("<%screen.label%>") },
                    selected = currentRoute == "<%screen.route%>",
                    onClick = {
                        navController.navigate("<%screen.route%>") {
                            popUpTo(navController.graph.startDestinationId)
                            launchSingleTop = true
                        }
                    }
                )
%% end
            }
        }
    ) { innerPadding ->
        NavHost(
            navController = navController,
            startDestination = "<%start%>",
            modifier = Modifier.padding(innerPadding)
        ) {
%% for screen in screens
%% if screen.isStart
            composable("<%screen.route%>") { // Start destination
%% else
            composable("<%screen.route%>") {
%% end
                <%screen.name%>(
                    onNavigate = { route -> navController.navigate(route) }
                )
            }
%% end
        }
    }
}
