#pragma once

#include "generators/mobile/MobileApp.h"

/// Names as Kotlin and Android's tools take them.
namespace KotlinNames {
/// "My Habit-Tracker 2" is myhabittracker2.
QString sanitizeAppName(const QString& appName);
/// The bundle identifier as a package: org.my-shop.in is org.my_shop.inapp.
QString packageName(const QString& bundleId);

/// An entity `Card` is `CardModel`, since Compose has a `Card`, and a field `class` is `classValue`.
extern const MobileNaming naming;
} // namespace KotlinNames
