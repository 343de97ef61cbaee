#include "ai/backends/ollama/OllamaQuestion.h"

#include "ai/models/OllamaModelKnowledge.h"
#include "ai/prompts/AnswerLength.h"

#include <algorithm>
#include <utility>

using namespace Qt::StringLiterals;

namespace {
/// These limits are in tokens. Reasoning counts toward the length of the answer.
constexpr int reasoningBudget = 4096;

/// The tokens of the prompt and its answer. A prompt has at least three bytes per token, except for long numbers. Most
/// answers stay far below their limit, so they only get room for `usualAnswer`. If the limit is higher than for a
/// question, the answer may be as long as the prompt.
qsizetype usualTokens(const QString& prompt, int answerLimit, int usualAnswer)
{
    const qsizetype promptTokens = prompt.toUtf8().size() / 3;
    const qsizetype longAnswer = answerLimit > AnswerLength::longText ? promptTokens : 0;
    return promptTokens + std::min<qsizetype>(answerLimit, std::max<qsizetype>(usualAnswer, longAnswer));
}
} // namespace

OllamaQuestion::OllamaQuestion(const PromptRequest& request, const QString& prompt, const QString& server,
                               const OllamaContext::ModelFacts& facts)
    : m_server(server), m_facts(facts)
{
    const QString& model = request.model;
    const bool benefitsFromReasoning =
        request.context.appType.kind == TextFormat::code || request.context.benefitsFromReasoning;
    const bool willReason = OllamaModelKnowledge::alwaysReasons(model) || (benefitsFromReasoning && facts.canReason);
    const int answerLimit =
        std::min(OllamaModelKnowledge::maxOutputTokens(model),
                 AnswerLength::of(request.userText, request.context) + (willReason ? reasoningBudget : 0));
    const bool mayBeLong = willReason || request.context.maxAnswerLength > AnswerLength::longText; // such as a file

    m_body = {{u"model"_s, model},
              {u"prompt"_s, prompt},
              // With these two options, a prompt that exceeds the context fails instead of being truncated. Older
              // servers ignore them.
              {u"truncate"_s, false},
              {u"shift"_s, false},
              {u"options"_s, QJsonObject{{u"temperature"_s, 0.3}, {u"num_predict"_s, answerLimit}}}};
    setContextLength(usualTokens(prompt, answerLimit, mayBeLong ? answerLimit : 3072));
    // The gpt-oss models can't turn off reasoning, only reduce it.
    if (!benefitsFromReasoning)
        m_body.insert(u"think"_s, model.contains("gpt-oss"_L1) ? QJsonValue(u"low"_s) : QJsonValue(false));
    if (request.context.isJson)
        m_body.insert(u"format"_s, u"json"_s);
}

bool OllamaQuestion::adapt(const AIServiceError& refusal)
{
    if (refusal.kind != AIServiceError::Kind::promptTooLarge)
        return false;
    // Forget the length even after the last attempt, because the next question may need less.
    OllamaContext::forgetLength(m_server, m_body[u"model"].toString());
    if (std::exchange(m_isAdapted, true))
        return false;
    const QJsonObject refused = m_body;
    const QString prompt = m_body[u"prompt"].toString();
    const int answerLimit = m_body[u"options"][u"num_predict"].toInt();
    // Most likely, there isn't enough memory for this length.
    setContextLength(usualTokens(prompt, answerLimit, 1000), 4096);
    // If the prompt doesn't fit into less, it may have more tokens than expected.
    if (m_body == refused)
        setContextLength(AnswerLength::tokensIn(prompt) + answerLimit);
    return m_body != refused;
}

void OllamaQuestion::setContextLength(qsizetype tokens, int step)
{
    QJsonObject options = m_body[u"options"].toObject();
    options.insert(u"num_ctx"_s, OllamaContext::length(m_server, m_body[u"model"].toString(), m_facts, tokens, step));
    m_body.insert(u"options"_s, options);
}
