#pragma once

/// The colours that the user wants. The settings hold the numbers.
enum class AppearanceMode { likeTheSystem, light, dark };
