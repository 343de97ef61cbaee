package androidx.compose.material.icons

class ImageVector
object Icons {
    object Filled
    val Default = Filled
}
