#include "ai/backends/ollama/OllamaQuestion.h"

#include "ai/models/OllamaModelKnowledge.h"
#include "ai/prompts/AnswerLength.h"

#include <algorithm>

using namespace Qt::StringLiterals;

namespace {
/// These limits are in tokens. Reasoning counts toward the length of the answer.
constexpr int reasoningBudget = 4096;
} // namespace

QJsonObject ollamaQuestion(const PromptRequest& request, const QString& prompt, const QString& server,
                           const OllamaContext::ModelFacts& facts)
{
    const QString& model = request.model;
    const bool benefitsFromReasoning =
        request.context.appType.kind == TextFormat::code || request.context.benefitsFromReasoning;
    const bool willReason = OllamaModelKnowledge::alwaysReasons(model) || (benefitsFromReasoning && facts.canReason);
    const int answerLength =
        std::min(OllamaModelKnowledge::maxOutputTokens(model),
                 AnswerLength::of(request.userText, request.context) + (willReason ? reasoningBudget : 0));
    const int contextLength =
        OllamaContext::length(server, model, facts, AnswerLength::tokensIn(prompt) + answerLength);

    QJsonObject question{
        {u"model"_s, model},
        {u"prompt"_s, prompt},
        // With these two options, a prompt that exceeds the context fails instead of being truncated. Older servers
        // ignore them.
        {u"truncate"_s, false},
        {u"shift"_s, false},
        {u"options"_s,
         QJsonObject{{u"temperature"_s, 0.3}, {u"num_predict"_s, answerLength}, {u"num_ctx"_s, contextLength}}}};
    // The gpt-oss models can't turn off reasoning, only reduce it.
    if (!benefitsFromReasoning)
        question.insert(u"think"_s, model.contains("gpt-oss"_L1) ? QJsonValue(u"low"_s) : QJsonValue(false));
    if (request.context.isJson)
        question.insert(u"format"_s, u"json"_s);
    return question;
}
