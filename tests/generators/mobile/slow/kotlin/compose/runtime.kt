package androidx.compose.runtime

import kotlin.reflect.KProperty

@Target(AnnotationTarget.FUNCTION, AnnotationTarget.TYPE) annotation class Composable
open class State<T>(var value: T)
class MutableState<T>(value: T) : State<T>(value)
operator fun <T> State<T>.getValue(owner: Any?, property: KProperty<*>) = value
operator fun <T> MutableState<T>.setValue(owner: Any?, property: KProperty<*>, value: T) {}
fun <T> mutableStateOf(value: T) = MutableState(value)
fun <T> remember(vararg keys: Any?, calculation: () -> T) = calculation()
fun LaunchedEffect(key: Any?, block: suspend () -> Unit) {}
