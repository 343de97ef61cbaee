#include "codegen/GenerationRun.h"

#include "ai/judgment/JudgmentError.h"
#include "ai/ReasoningBlocks.h"
#include "codegen/CodeGenerationError.h"

#include <algorithm>

void GenerationRun::log(const QString& line, GenerationLogStyle style) const
{
    delegate->generationDidLog(line, style);
}

void GenerationRun::setOutcome(ProjectPart& part, BuildResult::Outcome outcome)
{
    using Outcome = BuildResult::Outcome;
    part.outcome = outcome;
    Outcome worst = outcome;
    for (const std::shared_ptr<ProjectPart>& other : std::as_const(parts))
        worst = std::max(worst, other->outcome);
    stats.buildValidated = worst == Outcome::notChecked ? std::nullopt : std::optional(worst == Outcome::passed);
}

void rethrowIfItEndsRun(const Error& error)
{
    if (dynamic_cast<const CodeGenerationError*>(&error) || dynamic_cast<const JudgmentError*>(&error))
        throw;
}

Task<AIReply> askModel(std::shared_ptr<GenerationRun> run, std::shared_ptr<AIService> service, QString prompt)
{
    const FormattingContext context{.appName = QStringLiteral("Quorin"),
                                    .appType = TextFormat::rawPrompt,
                                    .background = Background::code,
                                    .subject = run->design->request.problemSolving,
                                    .judgmentPath = JudgmentPath::codeGen,
                                    .longestAnswer = service->maxOutputTokens(),
                                    .isWorthReasoning = true};
    try {
        co_return co_await service->reply(prompt, context, run->stop);
    } catch (const AIServiceError& error) {
        if (error.kind == AIServiceError::Kind::cancelled)
            throw CodeGenerationError(CodeGenerationError::Kind::stopped, error.message());
        throw;
    }
}

Task<QString> askForText(std::shared_ptr<GenerationRun> run, std::shared_ptr<AIService> service, QString prompt)
{
    co_return withoutReasoning((co_await askModel(run, service, prompt)).text).trimmed();
}

Task<QString> askAbout(std::shared_ptr<GenerationRun> run, Topic topic)
{
    const QString prompt = run->parts.first()->stack->prompt(topic);
    if (prompt.isEmpty())
        co_return {};
    co_return co_await askForText(run, run->service, prompt);
}
