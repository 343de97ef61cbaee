package androidx.compose.foundation.layout

import androidx.compose.ui.*
import androidx.compose.ui.unit.Dp

class PaddingValues(all: Dp)
object Arrangement { fun spacedBy(space: Dp) = this }
interface ColumnScope { fun Modifier.align(alignment: Alignment.Horizontal): Modifier }
interface BoxScope { fun Modifier.align(alignment: Alignment): Modifier }
fun Column(modifier: Modifier = Modifier, verticalArrangement: Arrangement? = null, content: ColumnScope.() -> Unit) {}
fun Row(modifier: Modifier = Modifier, verticalAlignment: Alignment.Vertical? = null, content: () -> Unit) {}
fun Box(content: BoxScope.() -> Unit) {}
fun Spacer(modifier: Modifier) {}
fun Modifier.padding(all: Dp) = this
fun Modifier.padding(values: PaddingValues) = this
fun Modifier.width(width: Dp) = this
fun Modifier.height(height: Dp) = this
fun Modifier.fillMaxSize() = this
fun Modifier.fillMaxWidth() = this
