#pragma once

#include "generators/mobile/repair/ScannedCode.h"

/// The packages that a model's code imports, and their place in pubspec.yaml.
namespace DartPackages {
/// Whether this line of the analyzer asks for a package that is no part of the SDK.
bool isMissingPackage(const QString& error);
/// The imported packages that the registry may have, each once: none of the SDK, and no name that isn't one.
QStringList extractExternalPackages(const ScannedCode& source);
/// Whether the manifest names this package as a dependency or as itself.
bool isListed(const QString& pubspec, const QString& package);
/// The manifest with these dependencies in any version; unchanged when it has no such section.
QString addPackagesToPubspec(const QString& pubspec, const QStringList& packages);
} // namespace DartPackages
