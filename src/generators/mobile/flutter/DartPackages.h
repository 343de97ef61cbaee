#pragma once

#include "generators/mobile/repair/ScannedCode.h"

/// The packages that a model's code imports, and how to add them to pubspec.yaml.
namespace DartPackages {
/// Whether this line from the analyzer is about a missing package that isn't part of the SDK.
bool isMissingPackage(const QString& error);
/// The imported packages that may be in the registry, without duplicates. Invalid names and the
/// SDK's packages are left out.
QStringList extractExternalPackages(const ScannedCode& source);
/// Whether the manifest names this package, as a dependency or as the app itself.
bool isListed(const QString& pubspec, const QString& package);
/// Adds these dependencies to the manifest, in any version. Unchanged if it has no section for them.
QString addPackagesToPubspec(const QString& pubspec, const QStringList& packages);
} // namespace DartPackages
