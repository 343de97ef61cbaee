#pragma once

#include "codegen/design/ProjectDesign.h"
#include "generators/mobile/repair/ScannedCode.h"

enum class LLMPlaceholderType { buildMethod, serviceMethods, none };

/// What the files that are already written declare.
struct MobileInterfaces
{
    QString models = {};
    QString service = {};
    QString screens = {};
};

/// A skeleton is finished code but for a marker, where the model writes what is particular to the app.
namespace MobileCompletion {
LLMPlaceholderType getLLMPlaceholderType(const QString& text);

/// Asks for the whole file of a skeleton, and says what there is to build on. A service has no screen.
QString buildPlaceholderCompletionPrompt(const ProjectDesign& design, const QString& skeleton,
                                         const ScreenDefinition& screen, const MobileInterfaces& interfaces);

/// The skeleton with a reply that holds only the method or property that makes the user interface, perhaps with others
/// beside it; any other reply as it is.
QString insertedBuildMethod(const ScannedCode& skeleton, const ScannedCode& reply, MobileFramework framework);
/// The text without the comments that hold a marker.
QString withoutMarkers(QString text);
/// Whether they differ in comments and white space alone.
bool isSameCode(const ScannedCode& one, const ScannedCode& other);
} // namespace MobileCompletion
