#pragma once

#include "generators/mobile/MobileApp.h"

namespace KotlinTemplates {
/// It shows a single screen itself, and several through the navigation. The app must have a screen.
QString generateMainActivity(const QString& appName, const QString& package, const MobileApp& app);
/// A MainActivity that shows nothing.
QString generateEmptyActivity(const QString& package);
/// A tab for each screen.
QString generateAppNavigation(const QString& package, const MobileApp& app);
/// Complete, with lists in memory.
QString generateAppService(const QString& package, const MobileApp& app);
/// A data class whose fields all have defaults.
QString generateModelFile(const EntityDefinition& model, const QString& package);
/// It loads the lists of its models, unless it is a form.
QString generateScreenSkeleton(const ScreenDefinition& screen, const QString& package, const MobileApp& app);
} // namespace KotlinTemplates
