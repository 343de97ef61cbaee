/*
 * Has a second model check an answer. `review` puts the request and the answer into a prompt,
 * sends it to the judge and has the reply parsed into a verdict. The judge may get less background
 * than the answering model, so the prompt also says whether something could be missing.
 */
#include "ai/judgment/Judge.h"

#include "ai/judgment/JudgmentPromptBuilder.h"
#include "ai/judgment/JudgmentResponseParser.h"
#include "ai/models/OwnComputers.h"
#include "config/Settings.h"

namespace {
/// Whether the answer may be based on information that the judge doesn't get.
bool lacksBackground(const JudgmentRequest& request, const AIService& judge)
{
    const Settings& settings = Settings::shared();
    const bool hasPassages = request.background >= Background::knowledge && settings.ragEnabled();
    const bool hasFacts =
        request.background == Background::personal && (settings.userMemoryEnabled() || settings.screenContextEnabled());
    // Personal facts are missing for every judge, because `review` limits the background to
    // knowledge. Passages only count as missing for a judge that isn't the user's own model.
    return hasFacts || (hasPassages && !OwnComputers::isOwnModel(judge));
}
} // namespace

Task<JudgmentResult> review(JudgmentRequest request, std::shared_ptr<AIService> judge, std::stop_token stop)
{
    const QString prompt = JudgmentPromptBuilder::prompt(request.path, request.originalPrompt, request.primaryOutput,
                                                         lacksBackground(request, *judge));
    // `request` is copied from, not moved, because the parser needs it after the wait.
    const QString reply = co_await judge->formatText(prompt,
                                                     {.appName = request.appName,
                                                      .appType = TextFormat::rawPrompt,
                                                      .background = std::min(request.background, Background::knowledge),
                                                      .subjects = request.subjects,
                                                      .judgmentPath = request.path,
                                                      .maxAnswerLength = 500},
                                                     stop);
    co_return JudgmentResponseParser::parse(reply, request.originalPrompt, request.primaryOutput, request.path);
}
