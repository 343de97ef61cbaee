package androidx.compose.runtime

import kotlin.reflect.KProperty

@Target(AnnotationTarget.FUNCTION, AnnotationTarget.TYPE) annotation class Composable
open class State<T>(var value: T)
class MutableState<T>(value: T) : State<T>(value)
operator fun <T> State<T>.getValue(owner: Any?, property: KProperty<*>) = value
operator fun <T> MutableState<T>.setValue(owner: Any?, property: KProperty<*>, value: T) {}
fun <T> mutableStateOf(value: T) = MutableState(value)
fun <T> remember(vararg keys: Any?, calculation: () -> T) = calculation()
class ProvidedValue<T>
class CompositionLocal<T> { infix fun provides(value: T) = ProvidedValue<T>() }
fun <T> staticCompositionLocalOf(defaultFactory: () -> T) = CompositionLocal<T>()
fun CompositionLocalProvider(value: ProvidedValue<*>, content: () -> Unit) = content()
fun LaunchedEffect(key: Any?, block: suspend () -> Unit) {}
