#include "codegen/GenerationRun.h"

FormattingContext generationContext()
{
    return {.appName = QStringLiteral("Quorin"),
            .appType = TextFormat::rawPrompt,
            .formalityLevel = FormalityLevel::formal,
            .judgmentPath = JudgmentPath::codeGen};
}
