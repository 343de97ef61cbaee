package androidx.compose.material.icons.filled

import androidx.compose.material.icons.*

val Icons.Filled.Add get() = ImageVector()
val Icons.Filled.Home get() = ImageVector()
val Icons.Filled.List get() = ImageVector()
val Icons.Filled.Person get() = ImageVector()
val Icons.Filled.Settings get() = ImageVector()
val Icons.Filled.Star get() = ImageVector()
