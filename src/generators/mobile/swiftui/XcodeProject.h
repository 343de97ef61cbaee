#pragma once

#include <optional>
#include <QMap>
#include <QStringList>

/// The Xcode project around an app's sources, written as text. `name` comes from `SwiftNames::projectName`.
namespace XcodeProject {
QString projectFile(const QString& name);
/// The project file, the start file, and the asset catalogs, by path. The project lists ContentView.swift, and
/// the phone shows `appName`.
QMap<QString, QString> files(const QString& appName, const QString& name, const QString& bundleId);

/// Adds the sources that the project file doesn't list yet. Their paths are relative to the app's folder. Returns
/// nothing if one of the four lists that need them can't be found.
std::optional<QString> withSources(QString project, const QString& name, const QStringList& sources);
} // namespace XcodeProject
