package androidx.compose.material3

import androidx.compose.foundation.layout.PaddingValues
import androidx.compose.material.icons.ImageVector
import androidx.compose.ui.Modifier
import androidx.compose.ui.unit.Dp

@RequiresOptIn annotation class ExperimentalMaterial3Api
class ColorScheme(val background: Int = 0)
class Typography(val headlineMedium: Int = 0, val titleLarge: Int = 0, val titleMedium: Int = 0, val bodyMedium: Int = 0, val bodySmall: Int = 0)
class CardElevation
object CardDefaults { fun cardElevation(defaultElevation: Dp) = CardElevation() }
object MaterialTheme {
    val colorScheme = ColorScheme()
    val typography = Typography()
}
fun darkColorScheme() = ColorScheme()
fun lightColorScheme() = ColorScheme()
fun dynamicDarkColorScheme(context: Any) = ColorScheme()
fun dynamicLightColorScheme(context: Any) = ColorScheme()
fun MaterialTheme(colorScheme: ColorScheme = ColorScheme(), content: () -> Unit) {}
fun Surface(modifier: Modifier, color: Int, content: () -> Unit) {}
fun Scaffold(bottomBar: () -> Unit, content: (PaddingValues) -> Unit) {}
fun NavigationBar(content: () -> Unit) {}
fun NavigationBarItem(selected: Boolean, onClick: () -> Unit, icon: () -> Unit, label: () -> Unit) {}
fun Icon(imageVector: ImageVector, contentDescription: String?) {}
fun Text(text: String, style: Int = 0) {}
fun TextField(value: String, onValueChange: (String) -> Unit) {}
fun Button(onClick: () -> Unit, content: () -> Unit) {}
fun Card(modifier: Modifier = Modifier, elevation: CardElevation? = null, content: () -> Unit) {}
fun Checkbox(checked: Boolean, onCheckedChange: (Boolean) -> Unit, enabled: Boolean = true) {}
fun Switch(checked: Boolean, onCheckedChange: (Boolean) -> Unit, enabled: Boolean = true) {}
@ExperimentalMaterial3Api fun rememberDatePickerState() = Any()
@ExperimentalMaterial3Api fun DatePicker(state: Any) {}
