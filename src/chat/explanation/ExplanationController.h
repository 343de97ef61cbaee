#pragma once

#include "base/Task.h"
#include "chat/ChatMessage.h"
#include "chat/explanation/ExplanationStyle.h"
#include "ui/windows/Attention.h"

class ExplanationWindowController;

/// A session about one piece of code or text: the first answer, and the questions that follow it.
class ExplanationController
{
public:
    static ExplanationController& shared();

    /// Whether the current model may see this text, which was read from a window.
    using Permission = bool (*)(const QString& text);

    /// Opens the window with the code and a model's reply to it, as it came. Ends the session before, whose answers
    /// are no longer shown. Does nothing when the user has asked for the explanation that is shown after this one.
    /// With `maySend`, a follow-up question goes out only while that allows it.
    void showExplanation(const QString& code, const QString& explanation, const Attention& asked = {},
                         const ExplanationStyle& style = {}, Permission maySend = nullptr);

private:
    ExplanationWindowController& window();
    Task<> handleFollowUp(QString question, std::stop_token stop);
    Task<QString> askFollowUp(QString question, std::stop_token stop);

    ExplanationWindowController* m_window = nullptr; ///< made when it is first wanted
    QString m_currentCode;
    QList<ChatMessage> m_turns; ///< what has been asked and answered about it
    bool m_isProse = false;     ///< it is text, such as a mail
    Permission m_maySend = nullptr;
    std::stop_source m_session;
    std::optional<Attention> m_asked; ///< of the session
};
