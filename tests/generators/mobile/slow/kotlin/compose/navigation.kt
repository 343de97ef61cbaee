package androidx.navigation.compose

import android.os.Bundle
import androidx.compose.runtime.State
import androidx.compose.ui.Modifier
import androidx.navigation.NamedNavArgument

class Destination(val route: String? = null, val startDestinationId: Int = 0)
class Entry(val destination: Destination, val arguments: Bundle?)
class Options(var launchSingleTop: Boolean) { fun popUpTo(id: Int) {} }
class Controller(val graph: Destination) {
    fun navigate(route: String, options: Options.() -> Unit = {}) {}
    fun popBackStack() = true
    fun popBackStack(route: String, inclusive: Boolean) = true
}
class Graph
fun rememberNavController() = Controller(Destination())
fun Controller.currentBackStackEntryAsState() = State<Entry?>(null)
fun NavHost(navController: Controller, startDestination: String, modifier: Modifier, builder: Graph.() -> Unit) {}
fun Graph.composable(route: String, arguments: List<NamedNavArgument> = listOf(), content: (Entry) -> Unit) {}
