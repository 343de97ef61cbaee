#pragma once

#include "codegen/design/ProjectDesign.h"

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
} // namespace MobileCompletion
