package androidx.compose.foundation.lazy

import androidx.compose.ui.Modifier

interface LazyListScope
fun LazyColumn(modifier: Modifier = Modifier, content: LazyListScope.() -> Unit) {}
fun <T> LazyListScope.items(items: List<T>, content: (T) -> Unit) {}
