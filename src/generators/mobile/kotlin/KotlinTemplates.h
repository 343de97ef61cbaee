#pragma once

#include "generators/mobile/MobileApp.h"

/// What the navigation passes to a screen. The parameter has a default, because previews don't pass anything.
struct ScreenParameter
{
    QString name;
    QString type;
    QString defaultValue;
    QString argument;
};

namespace KotlinTemplates {
/// Shows a single screen directly, or several through the navigation. There has to be at least one screen.
QString generateMainActivity(const QString& package, const MobileApp& app);
/// A MainActivity that shows nothing.
QString generateEmptyActivity(const QString& package);
/// Empty if the app has only one screen.
QList<ScreenParameter> parametersOf(const ScreenDefinition& screen, const MobileApp& app);
/// All screens, with tabs for those that no other screen opens.
QString generateAppNavigation(const QString& package, const MobileApp& app);
/// The complete service. Its lists are also stored on the device.
QString generateAppService(const QString& package, const MobileApp& app);
/// A data class with defaults for all fields.
QString generateModelFile(const EntityDefinition& model, const QString& package);
/// The skeleton loads the lists of the screen's models, unless the screen is a form.
QString generateScreenSkeleton(const ScreenDefinition& screen, const QString& package, const MobileApp& app);
} // namespace KotlinTemplates
