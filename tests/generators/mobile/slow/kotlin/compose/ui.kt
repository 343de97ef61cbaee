package androidx.compose.ui

interface Modifier { companion object : Modifier }
open class Alignment {
    class Horizontal
    class Vertical
    companion object {
        val Center = Alignment()
        val CenterHorizontally = Horizontal()
        val CenterVertically = Vertical()
    }
}
