#pragma once

/// The colors that the user prefers. Don't change the numbers: they're stored in the settings.
enum class AppearanceMode { likeTheSystem, light, dark };
