#pragma once

#include "generators/mobile/kotlin/AndroidTools.h"

#include <QMap>

/// The Gradle project around an app's sources.
namespace KotlinProject {
/// Versions that work together.
struct Versions
{
    QString gradle; ///< the version that the wrapper fetches
    QString agp;    ///< the version of the Android Gradle plugin
    QString kotlin;
    QString composeCompiler; ///< empty for Kotlin 2 and later, which has a plugin for it
};
/// For the installed version of Gradle, or for 8.7 if the plugins don't run on it.
Versions getCompatibleVersions(const QString& gradleVersion);

/// The folder for the sources of this package.
QString sourceFolder(const QString& package);
/// Build scripts, wrapper, manifest, theme, and resources, by path.
QMap<QString, QString> files(const QString& appName, const QString& package, const AndroidTools& tools);
} // namespace KotlinProject
