package androidx.compose.ui.platform

object LocalContext { val current = Any() }
