#pragma once

#include "generators/mobile/kotlin/AndroidTools.h"

#include <QMap>

/// The Gradle project around an app's sources.
namespace KotlinProject {
/// Versions that work together.
struct Versions
{
    QString gradle; ///< that the wrapper fetches
    QString agp;    ///< of the Android Gradle plugin
    QString kotlin;
    QString composeCompiler; ///< empty from Kotlin 2 on, where a plugin brings it
};
/// For the installed Gradle, or for 8.7 when there is none that the plugins run on.
Versions getCompatibleVersions(const QString& gradleVersion);

/// Where the sources of this package lie.
QString sourceFolder(const QString& package);
/// Build scripts, wrapper, manifest, theme and resources, by their paths.
QMap<QString, QString> files(const QString& appName, const QString& package, const AndroidTools& tools);
} // namespace KotlinProject
