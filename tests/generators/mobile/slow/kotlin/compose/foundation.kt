package androidx.compose.foundation

fun isSystemInDarkTheme() = false
