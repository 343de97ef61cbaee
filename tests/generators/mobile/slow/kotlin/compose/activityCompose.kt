package androidx.activity.compose

fun androidx.activity.ComponentActivity.setContent(content: () -> Unit) {}
