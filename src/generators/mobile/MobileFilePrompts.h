#pragma once

#include "codegen/design/ProjectDesign.h"
#include "codegen/files/plan/PlannedFile.h"

/// Of the tools on this machine; empty when unknown.
struct MobileVersions
{
    QString framework = {}; ///< of Flutter, Kotlin, React Native or Xcode
    QString secondary = {}; ///< of Dart, Gradle, Node.js or Swift
};

/// The prompts for a file that has no template.
namespace MobileFilePrompts {
/// The rules for this kind of file; empty when there are none.
QString getFileGuidance(const ProjectDesign& design, const PlannedFile& file, const MobileVersions& versions);

/// The full prompt, that prompt without the design, and the smallest one.
QStringList ladder(const ProjectDesign& design, const PlannedFile& file, const QList<PlannedFile>& plan,
                   const MobileVersions& versions, const QString& interfaces);
} // namespace MobileFilePrompts
