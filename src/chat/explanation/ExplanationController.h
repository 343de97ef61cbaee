#pragma once

#include "base/Task.h"
#include "chat/ChatMessage.h"
#include "chat/explanation/ExplanationStyle.h"
#include "ui/windows/Attention.h"

class ExplanationWindowController;

/// A session about a piece of code or text: the first answer, and any follow-up questions.
class ExplanationController
{
public:
    static ExplanationController& shared();

    /// Whether the current model may see this text, which was read from a window.
    using Permission = bool (*)(const QString& text);

    /// Opens the window with the code and the model's unchanged reply. Ends the previous session, whose answers are no
    /// longer shown. Does nothing if the session on the screen was requested later than this one. With `maySend`,
    /// follow-up questions are only sent if that function allows it.
    void showExplanation(const QString& code, const QString& explanation, const Attention& attention = {},
                         const ExplanationStyle& style = {}, Permission maySend = nullptr);

private:
    ExplanationWindowController& window();
    Task<> handleFollowUp(QString question, std::stop_token stop);
    Task<QString> askFollowUp(QString question, std::stop_token stop);

    ExplanationWindowController* m_window = nullptr; ///< created on first use
    QString m_currentCode;
    QList<ChatMessage> m_turns; ///< the questions and answers so far
    bool m_isProse = false;     ///< the session is about text, such as an email
    Permission m_maySend = nullptr;
    std::stop_source m_session;           ///< cancels the session's unfinished answer
    std::optional<Attention> m_attention; ///< when and where the user asked for this session
};
