#pragma once

#include <QDateTime>
#include <QString>

/// One question or answer.
struct ChatMessage
{
    enum class Role { user, assistant };

    Role role;
    QString content; ///< as it is shown and stored; of a question with files their names alone
    QDateTime timestamp = QDateTime::currentDateTimeUtc();
    QString modelName = {}; ///< of an answer: who gave it

    bool isUnasked = false; ///< of a briefing: never stored

    /// What the model reads in place of the content: a question with the contents of its files. Never stored.
    QString promptText = {};
    const QString& textForModel() const { return promptText.isEmpty() ? content : promptText; }

    /// Of a question that is asked again: when that was first done. The model doesn't read what has come since, or it
    /// would answer "as before". Never stored.
    QDateTime firstAsked = {};

    bool operator==(const ChatMessage&) const = default;
};
