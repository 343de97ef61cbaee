// Top-level build file where you can add configuration options common to all sub-projects/modules.
plugins {
    id("com.android.application") version "<%agp%>" apply false
    id("org.jetbrains.kotlin.android") version "<%kotlin%>" apply false
%% if needsComposePlugin
    id("org.jetbrains.kotlin.plugin.compose") version "<%kotlin%>" apply false
%% end
}
