#include "ai/judgment/Judge.h"

#include "ai/judgment/JudgmentPromptBuilder.h"
#include "ai/judgment/JudgmentResponseParser.h"

Task<JudgmentResult> review(JudgmentRequest request, std::shared_ptr<AIService> judge, std::stop_token stop)
{
    const QString prompt = JudgmentPromptBuilder::prompt(request.path, request.originalPrompt, request.primaryOutput);
    const QString reply = co_await judge->formatText(prompt,
                                                     {.appName = request.appName,
                                                      .appType = TextFormat::rawPrompt,
                                                      .background = std::min(request.background, Background::knowledge),
                                                      .subject = request.subject,
                                                      .judgmentPath = request.path,
                                                      .longestAnswer = 500},
                                                     stop);
    co_return JudgmentResponseParser::parse(reply, request.originalPrompt, request.primaryOutput, request.path);
}
