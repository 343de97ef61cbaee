#pragma once

#include "codegen/design/ProjectDesign.h"
#include "codegen/files/plan/PlannedFile.h"

/// The versions of the tools on this computer. Empty if unknown.
struct MobileVersions
{
    QString framework = {}; ///< the version of Flutter, Kotlin, React Native, or Xcode
    QString secondary = {}; ///< the version of Dart, Gradle, Node.js, or Swift
};

/// The prompts for a file without a template.
namespace MobileFilePrompts {
/// The rules for this kind of file, if there are any.
QString getFileGuidance(const ProjectDesign& design, const PlannedFile& file, const MobileVersions& versions);

/// Three prompts: the full one, the same without the design, and a minimal one.
QStringList ladder(const ProjectDesign& design, const PlannedFile& file, const QList<PlannedFile>& plan,
                   const MobileVersions& versions, const QString& interfaces);
} // namespace MobileFilePrompts
