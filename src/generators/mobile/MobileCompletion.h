#pragma once

#include "codegen/design/ProjectDesign.h"
#include "generators/mobile/repair/ScannedCode.h"

enum class LLMPlaceholderType { buildMethod, serviceMethods, none };

/// What the files written so far declare.
struct MobileInterfaces
{
    QString models = {};
    QString service = {};
    QString screens = {};
};

/// A skeleton is finished code except for a marker, where the model writes what is specific to the app.
namespace MobileCompletion {
LLMPlaceholderType getLLMPlaceholderType(const QString& text);

/// Asks for the whole file that the skeleton belongs to, and lists the declarations that the file can use. For a
/// service, `screen` is empty.
QString buildPlaceholderCompletionPrompt(const ProjectDesign& design, const QString& skeleton,
                                         const ScreenDefinition& screen, const MobileInterfaces& interfaces);

/// Puts a reply into the skeleton if it has only the method or property that builds the user interface, perhaps with
/// helpers. Any other reply stays as it is.
QString insertedBuildMethod(const ScannedCode& skeleton, const ScannedCode& reply, MobileFramework framework);
/// The text without the comments that contain a marker.
QString withoutMarkers(QString text);
/// Whether two sources differ only in comments and whitespace.
bool isSameCode(const ScannedCode& one, const ScannedCode& other);
} // namespace MobileCompletion
