#include "chat/explanation/ExplanationController.h"

#include "ai/CurrentAIService.h"
#include "base/Log.h"
#include "chat/explanation/ExplanationWindowController.h"
#include "config/LanguageHelper.h"

using namespace Qt::StringLiterals;

namespace {
/// Nothing for a question that the user declined to send.
std::optional<ExplanationAnswer> noticeOf(const AIServiceError& error)
{
    if (error.kind == AIServiceError::Kind::cancelled)
        return {};
    logLine(u"❌ [Quorin] Follow-up failed: %1"_s.arg(name(error.kind)));
    const bool isTooLarge = error.kind == AIServiceError::Kind::promptTooLarge;
    return ExplanationAnswer{.explanation = isTooLarge ? qtTrId("explanation.tooLarge") : qtTrId("chat.failed"),
                             .isNotice = true};
}
} // namespace

ExplanationController& ExplanationController::shared()
{
    static auto* const instance = new ExplanationController;
    return *instance;
}

ExplanationWindowController& ExplanationController::window()
{
    if (!m_window) {
        m_window = new ExplanationWindowController;
        QObject::connect(m_window, &ExplanationWindowController::followUpAsked, [this](const QString& question) {
            start(handleFollowUp(question, m_session.get_token()), "a follow-up question");
        });
    }
    return *m_window;
}

void ExplanationController::showExplanation(const QString& code, const QString& explanation, const Attention& asked,
                                            const ExplanationStyle& style, Permission maySend)
{
    if (m_asked && window().isVisible() && asked.since() < m_asked->since())
        return;
    m_asked = asked;
    std::exchange(m_session, {}).request_stop();
    m_currentCode = code;
    m_isProse = style.isProse;
    m_maySend = maySend;
    window().showExplanation(code, extractCodeAndExplanation(explanation, false), style);
    window().showLate(asked);
}

Task<> ExplanationController::handleFollowUp(QString question, std::stop_token stop)
{
    if (!CurrentAIService::shared().isAvailable())
        co_return logLine(u"❌ [Quorin] No AI service for follow-up"_s);
    if (m_maySend && !m_maySend(m_currentCode))
        co_return window().showFollowUp(question, {.explanation = qtTrId("explanation.staysLocal"), .isNotice = true});
    window().showLoading(true);
    std::optional<ExplanationAnswer> answer;
    try {
        answer = extractCodeAndExplanation(co_await askFollowUp(question, stop), isCodeRequest(question), m_isProse);
    } catch (const AIServiceError& error) {
        answer = noticeOf(error);
    }
    if (stop.stop_requested())
        co_return;
    window().showLoading(false);
    if (answer)
        window().showFollowUp(question, *answer);
}

Task<QString> ExplanationController::askFollowUp(QString question, std::stop_token stop) const
{
    const QString change = u"Provide the complete modified %1 in a code block, with a brief explanation."_s.arg(
        m_isProse ? u"text"_s : u"code"_s);
    const QString wish = isCodeRequest(question) ? change : u"Answer concisely."_s;
    const QString prompt = u"Content:\n```\n%1\n```\n\nQuestion: %2\n\n%3%4"_s.arg(
        m_currentCode, question, wish, LanguageHelper::responseLanguageInstruction());
    const FormattingContext context{
        .appName = u"explanation"_s, .appType = TextFormat::rawPrompt, .isWorthReasoning = true};
    co_return co_await CurrentAIService::shared().get()->formatText(prompt, context, stop);
}
