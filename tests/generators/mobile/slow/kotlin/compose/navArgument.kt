package androidx.navigation

class NamedNavArgument(var nullable: Boolean)
fun navArgument(name: String, builder: NamedNavArgument.() -> Unit) = NamedNavArgument(false).apply(builder)
