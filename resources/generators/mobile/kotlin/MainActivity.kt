package <%package%>

import android.os.Bundle
import androidx.activity.ComponentActivity
import androidx.activity.compose.setContent
import androidx.compose.foundation.layout.fillMaxSize
import androidx.compose.material3.MaterialTheme
import androidx.compose.material3.Surface
import androidx.compose.runtime.CompositionLocalProvider
import androidx.compose.runtime.getValue
import androidx.compose.runtime.mutableStateOf
import androidx.compose.runtime.setValue
import androidx.compose.runtime.staticCompositionLocalOf
import androidx.compose.ui.Modifier
import <%package%>.<%rootPackage%>.<%root%>
import <%package%>.ui.theme.AppTheme
import java.time.LocalDateTime

/** When this changes, Compose recomposes the entire screen. */
private val LocalOpeningTime = staticCompositionLocalOf { LocalDateTime.now() }

class MainActivity : ComponentActivity() {
    private var openingTime by mutableStateOf(LocalDateTime.now())

    override fun onCreate(savedInstanceState: Bundle?) {
        super.onCreate(savedInstanceState)
%% if hasRecords
        AppService.load(this)
%% end
        setContent {
            CompositionLocalProvider(LocalOpeningTime provides openingTime) {
                AppTheme {
                    Surface(
                        modifier = Modifier.fillMaxSize(),
                        color = MaterialTheme.colorScheme.background
                    ) {
                        <%root%>()
                    }
                }
            }
        }
    }

    /**
     * Called whenever the app comes to the foreground. Android keeps apps in memory, so a screen that shows what's due
     * today would still show yesterday's list the next morning.
     */
    override fun onResume() {
        super.onResume()
        openingTime = LocalDateTime.now()
    }
}
