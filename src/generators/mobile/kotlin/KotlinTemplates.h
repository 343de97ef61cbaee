#pragma once

#include "generators/mobile/MobileApp.h"

/// What the navigation gives to a screen. It has a default, since previews give nothing.
struct ScreenParameter
{
    QString name;
    QString type;
    QString fallback;
    QString argument;
};

namespace KotlinTemplates {
/// It shows a single screen itself, and several through the navigation. The app must have a screen.
QString generateMainActivity(const QString& package, const MobileApp& app);
/// A MainActivity that shows nothing.
QString generateEmptyActivity(const QString& package);
/// An only screen has none.
QList<ScreenParameter> parametersOf(const ScreenDefinition& screen, const MobileApp& app);
/// All screens, and the tabs of those that no other opens.
QString generateAppNavigation(const QString& package, const MobileApp& app);
/// Complete, with lists that are also kept on the device.
QString generateAppService(const QString& package, const MobileApp& app);
/// A data class whose fields all have defaults.
QString generateModelFile(const EntityDefinition& model, const QString& package);
/// It loads the lists of its models, unless it is a form.
QString generateScreenSkeleton(const ScreenDefinition& screen, const QString& package, const MobileApp& app);
} // namespace KotlinTemplates
