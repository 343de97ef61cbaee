/*
 * Sends prompts to a model on behalf of a run and decides when a failed request is worth
 * repeating. askAbout and askForText both end in askModel, which loops until it gets a reply or
 * throws. Its waits draw on the run's timeouts, and isModelUnreachable carries the result of one
 * wait over to later requests, so that a dead model costs the full waiting time once rather than
 * once per prompt.
 */
#include "codegen/GenerationRun.h"

#include "ai/judgment/JudgmentError.h"
#include "ai/ReasoningBlocks.h"
#include "codegen/CodeGenerationError.h"

#include <algorithm>
#include <QDeadlineTimer>

using namespace Qt::StringLiterals;
using std::chrono::milliseconds;
using std::chrono::seconds;

namespace {
/// Waits for a model that can't be reached. Returns false if it stays unreachable.
Task<bool> waitUntilReachable(std::shared_ptr<GenerationRun> run, std::shared_ptr<AIService> service)
{
    // With no time left from the start, the loop still makes one check, so a model that has come
    // back is noticed.
    const QDeadlineTimer end(run->isModelUnreachable ? 0ms : run->timeouts.whileUnreachable);
    while (co_await service->checkConnection(run->stop)) {
        if (end.hasExpired() || !co_await sleepFor(run->timeouts.retryDelay, run->stop))
            co_return false;
    }
    co_return true;
}

/// How long to wait for a busy model before asking again.
class RetryDelays
{
public:
    explicit RetryDelays(const GenerationRun& run)
        : m_next(run.timeouts.retryDelay), m_remainingTime(run.isModelUnreachable ? 0ms : run.timeouts.whileBusy)
    {
    }

    /// The pause the model asked for, or one that doubles up to a minute. Empty once the run's time is used up.
    std::optional<milliseconds> next(seconds requestedDelay)
    {
        // With the default of 2 s, the pauses are 2, 4, 8, 16, 32 and then 60 s. They add up to
        // 542 s after 13 calls, and the 14th would exceed the 10 minutes, so it returns nothing.
        // The doubling goes on even when the model names its own pause. Time spent on the requests
        // themselves isn't counted.
        const milliseconds delay = requestedDelay > 0s ? requestedDelay : m_next;
        m_next = std::min<milliseconds>(2 * m_next, 1min);
        m_remainingTime -= delay;
        return m_remainingTime >= 0ms ? std::optional(delay) : std::nullopt;
    }

private:
    milliseconds m_next;
    milliseconds m_remainingTime;
};
} // namespace

void GenerationRun::log(const QString& line, GenerationLogStyle style) const
{
    delegate->generationDidLog(line, style);
}

void GenerationRun::setOutcome(ProjectPart& part, BuildResult::Outcome outcome)
{
    using Outcome = BuildResult::Outcome;
    // The part's new outcome also seeds the maximum, which goes by the order of the enumerators: a
    // later one counts as worse.
    part.outcome = outcome;
    Outcome worst = outcome;
    for (const std::shared_ptr<ProjectPart>& other : std::as_const(parts))
        worst = std::max(worst, other->outcome);
    stats.buildValidated = worst == Outcome::notChecked ? std::nullopt : std::optional(worst == Outcome::passed);
}

void rethrowIfFatal(const Error& error)
{
    // The bare `throw` passes on the exception being handled with its full type. Outside a `catch`
    // block it would terminate the program.
    if (dynamic_cast<const CodeGenerationError*>(&error) || dynamic_cast<const JudgmentError*>(&error))
        throw;
}

Task<AIReply> askModel(std::shared_ptr<GenerationRun> run, std::shared_ptr<AIService> service, QString prompt)
{
    using Kind = AIServiceError::Kind;
    const FormattingContext context{.appName = QStringLiteral("Quorin"),
                                    .appType = TextFormat::rawPrompt,
                                    .background = Background::code,
                                    .subjects = {run->design->request.problemSolving},
                                    .judgmentPath = JudgmentPath::codeGen,
                                    .maxAnswerLength = service->maxOutputTokens(),
                                    .benefitsFromReasoning = true};
    bool wasUnreachable = false;
    // Made once per request, so the pauses of all its attempts share one time limit.
    RetryDelays pauses(*run);
    while (true) {
        std::optional<AIServiceError> failure; // a `catch` block can't `co_await`
        try {
            const AIReply reply = co_await service->reply(prompt, context, run->stop);
            run->isModelUnreachable = false;
            co_return reply;
        } catch (const AIServiceError& error) {
            failure.emplace(error);
        }
        if (failure->kind == Kind::cancelled)
            throw CodeGenerationError(CodeGenerationError::Kind::stopped, failure->message());

        if (failure->kind == Kind::rateLimit) {
            const std::optional<std::chrono::milliseconds> pause = pauses.next(failure->pause);
            // No pause left means giving up: the flag makes the check at the end of the loop
            // throw, and gives later requests no waiting time.
            run->isModelUnreachable = !pause;
            if (pause) {
                // Rounded up, so 1500 ms is shown as 2 s.
                run->log(u"⏳ %1 Waiting %2 s..."_s.arg(failure->message()).arg(ceil<seconds>(*pause).count()));
                co_await sleepFor(*pause, run->stop);
            }
        } else if (failure->kind == Kind::connection && !std::exchange(wasUnreachable, true)) {
            // Reached once per request. After a second connection failure, the exchange yields
            // true and the error is thrown instead.
            run->log(u"⏳ %1 Waiting for the model..."_s.arg(failure->message()));
            run->isModelUnreachable = !co_await waitUntilReachable(run, service);
        } else {
            throw *failure;
        }
        // Has to come before the next check: a stop can also cut a wait short, and would then be
        // reported as an unreachable model.
        if (run->stop.stop_requested())
            throw CodeGenerationError::cancelled();
        if (run->isModelUnreachable)
            throw *failure;
    }
}

Task<QString> askForText(std::shared_ptr<GenerationRun> run, std::shared_ptr<AIService> service, QString prompt)
{
    co_return withoutReasoning((co_await askModel(run, service, prompt)).text).trimmed();
}

Task<QString> askAbout(std::shared_ptr<GenerationRun> run, Topic topic)
{
    // Needs at least one part. An empty prompt costs no request.
    const QString prompt = run->parts.first()->stack->prompt(topic);
    if (prompt.isEmpty())
        co_return {};
    co_return co_await askForText(run, run->service, prompt);
}
