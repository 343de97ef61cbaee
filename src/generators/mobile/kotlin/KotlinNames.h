#pragma once

#include "generators/mobile/MobileApp.h"

/// Names that Kotlin and Android's tools accept.
namespace KotlinNames {
/// "My Habit-Tracker 2" becomes myhabittracker2.
QString sanitizeAppName(const QString& appName);
/// Turns the bundle identifier into a package: org.my-shop.in becomes org.my_shop.inapp.
QString packageName(const QString& bundleId);

/// An entity `Card` becomes `CardModel`, because Compose has a `Card`, and a field `class` becomes `classValue`.
extern const MobileNaming naming;
} // namespace KotlinNames
