/*
 * Runs a session about one explained text, with follow-up questions to the model.
 * showExplanation() starts the session and sets the state that later questions use: the turns, the
 * permission and a new stop source. Each question from the window goes to handleFollowUp(), which
 * checks whether it may be sent, gets the answer from askFollowUp() and shows it. The stop token
 * ties a question to its session, so a late answer can't appear in the next one.
 */
#include "chat/explanation/ExplanationController.h"

#include "ai/CurrentAIService.h"
#include "ai/ReasoningBlocks.h"
#include "base/Log.h"
#include "chat/ChatPrompt.h"
#include "chat/explanation/ExplanationWindowController.h"

using namespace Qt::StringLiterals;

namespace {
/// Returns nothing if the user declined to send the question.
std::optional<ExplanationAnswer> noticeFor(const AIServiceError& error)
{
    if (error.kind == AIServiceError::Kind::cancelled)
        return {};
    // Only the kind of error is logged, not the question or the text.
    logLine(u"❌ [Quorin] Follow-up failed: %1"_s.arg(name(error.kind)));
    const bool isTooLarge = error.kind == AIServiceError::Kind::promptTooLarge;
    return ExplanationAnswer{.explanation = isTooLarge ? qtTrId("explanation.tooLarge") : qtTrId("chat.failed")};
}
} // namespace

// The instance is never deleted, so the window's connections can keep using `this` until the app
// quits.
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
            // The token is taken when the question is asked, so it belongs to the session that's
            // current at that moment.
            start(handleFollowUp(question, m_session.get_token()), "a follow-up question");
        });
        // The user can't open this session again, so an unfinished answer would only keep the model busy.
        QObject::connect(m_window, &ExplanationWindowController::closed, [this] { m_session.request_stop(); });
    }
    return *m_window;
}

void ExplanationController::showExplanation(const QString& code, const QString& explanation, const Attention& attention,
                                            const ExplanationStyle& style, Permission maySend)
{
    // Explanations can arrive out of order. If the one on screen was requested later than this
    // one, it stays. If the window is hidden, the older one is shown after all.
    if (m_attention && window().isVisible() && attention.requestTime() < m_attention->requestTime())
        return;
    m_attention = attention;
    // Stops the old session's questions and installs a new source in one step. With the old one,
    // tokens for new questions would already be stopped.
    std::exchange(m_session, {}).request_stop();
    m_currentCode = code;
    // The explanation is recorded as if it had been asked for in a chat, so that follow-up
    // questions have a context.
    m_turns = {{.role = ChatMessage::Role::user, .content = u"Explain this:\n```\n"_s + code + u"\n```"_s},
               {.role = ChatMessage::Role::assistant, .content = withoutReasoning(explanation)}};
    m_isProse = style.isProse;
    m_maySend = maySend;
    // Passing false leaves code blocks in the explanation, because nobody has asked for a change
    // yet.
    window().showExplanation(code, extractCodeAndExplanation(explanation, false), style);
    window().showAfterWait(attention);
}

// The parameters are taken by value, because the coroutine outlives the call that started it.
Task<> ExplanationController::handleFollowUp(QString question, std::stop_token stop)
{
    if (!CurrentAIService::shared().isAvailable()) {
        logLine(u"❌ [Quorin] No AI service for follow-up"_s);
        co_return window().restoreQuestion(question);
    }
    // Without a permission function, nothing is checked. The check must come before askFollowUp(),
    // which sends the text along with the question.
    if (m_maySend && !m_maySend(m_currentCode))
        co_return window().showFollowUp(question, {.explanation = qtTrId("explanation.staysLocal")});
    window().showLoading();
    std::optional<ExplanationAnswer> answer;
    try {
        answer = extractCodeAndExplanation(co_await askFollowUp(question, stop), isCodeRequest(question), m_isProse);
    } catch (const AIServiceError& error) {
        answer = noticeFor(error);
    }
    // During the wait, the window may have been closed or may now show another text, so leave it
    // alone.
    if (stop.stop_requested())
        co_return;
    if (answer)
        window().showFollowUp(question, *answer);
    else
        window().restoreQuestion(question);
}

Task<QString> ExplanationController::askFollowUp(QString question, std::stop_token stop)
{
    const QString change = u"\n\nProvide the complete modified %1 in a code block, with a brief explanation."_s.arg(
        m_isProse ? u"text"_s : u"code"_s);
    // The question is kept without the added instruction, which goes only to the model and not
    // into m_turns.
    const ChatMessage asked{.role = ChatMessage::Role::user, .content = question};
    // This is a copy, so shortening it for a retry doesn't shorten the session's own turns.
    QList<ChatMessage> turns = m_turns + QList{asked};
    const FormattingContext context{.appName = u"explanation"_s,
                                    .appType = TextFormat::rawPrompt,
                                    .background = Background::knowledge,
                                    .subjects = ChatPrompt::subjects(turns),
                                    .benefitsFromReasoning = true};
    if (isCodeRequest(question))
        turns.last().content += change;
    for (;;) {
        try {
            const QString answer = ChatPrompt::answerIn(
                co_await CurrentAIService::shared().get()->readableText(ChatPrompt::followUp(turns), context, stop));
            // After a stop, m_turns may already belong to a new session. A question that failed or
            // got an empty answer isn't recorded either.
            if (!answer.isEmpty() && !stop.stop_requested())
                m_turns << asked << ChatMessage{.role = ChatMessage::Role::assistant, .content = answer};
            co_return answer;
        } catch (const AIServiceError& error) {
            // Keep the first turn, because it has the text that all questions are about.
            if (error.kind != AIServiceError::Kind::promptTooLarge || turns.size() == 2 || stop.stop_requested())
                throw;
        }
        // Drops the oldest turns after the first and tries again, but always keeps the new
        // question. Five turns become three, then two, because min(2, 3 - 2) removes just one. If
        // two are still too many, the error is passed on.
        turns.remove(1, std::min<qsizetype>(2, turns.size() - 2));
    }
}
