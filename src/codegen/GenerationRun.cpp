#include "codegen/GenerationRun.h"

#include "codegen/CodeGenerationError.h"

Task<AIReply> askModel(std::shared_ptr<GenerationRun> run, std::shared_ptr<AIService> service, QString prompt)
{
    const FormattingContext context{.appName = QStringLiteral("Quorin"),
                                    .appType = TextFormat::rawPrompt,
                                    .formalityLevel = FormalityLevel::formal,
                                    .judgmentPath = JudgmentPath::codeGen};
    try {
        co_return co_await service->reply(prompt, context, run->stop);
    } catch (const AIServiceError& error) {
        if (error.kind == AIServiceError::Kind::cancelled)
            throw CodeGenerationError(CodeGenerationError::Kind::stopped, error.message());
        throw;
    }
}
