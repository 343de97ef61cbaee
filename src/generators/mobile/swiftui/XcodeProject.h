#pragma once

#include <optional>
#include <QMap>
#include <QStringList>

/// The Xcode project around an app's sources, written as text. `name` is that of `SwiftNames::projectName`.
namespace XcodeProject {
QString projectFile(const QString& name);
/// The project file, the start file and the asset catalogs, by their paths. The project lists ContentView.swift, and
/// the phone shows `appName`.
QMap<QString, QString> files(const QString& appName, const QString& name, const QString& bundleId);

/// The project file with those sources registered that it doesn't list yet; their paths start in the app's folder.
/// Nothing when one of the four lists that a source stands in can't be found.
std::optional<QString> withSources(QString project, const QString& name, const QStringList& sources);
} // namespace XcodeProject
