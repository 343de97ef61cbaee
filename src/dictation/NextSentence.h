#pragma once

#include "platform/Application.h"

#include <chrono>
#include <QObject>

/// Keeps two dictations apart. People speak sentence by sentence, and press no key between two of them; they order
/// commands one by one, too.
class NextSentence : public QObject
{
public:
    NextSentence();

    /// The text was pasted into this application, after that moment.
    void notePaste(const QString& text, const Application& application, std::chrono::steady_clock::time_point before);

    /// The text, behind a blank if it would run into the last one. The caret stands there as long as the user has
    /// pressed no key or button since, other than for another window of Quorin's.
    QString apart(const QString& text, quint32 window) const;
    /// The same of a command, behind a semicolon. No button moves a terminal's caret, but any shortcut may end its
    /// line.
    QString commandApart(const QString& command, const Application& terminal) const;
    /// The text, after a space if it would run into what the user has just typed in this application.
    static QString apartFromTyped(const QString& text, const Application& application);

private:
    /// Whether a key may have moved the caret.
    bool hasTyped() const;
    /// Whether anything may have. What the user does in other programs leaves it.
    bool hasWorkedThere() const;
    bool isBehindLast(quint32 window) const { return window != 0 && window == m_target.window && !hasTyped(); }

    QString m_last;
    Application m_target; ///< where the cursor is still after it, or none
    bool m_isTerminal = false;
    QString m_title; ///< of that window, which tells the tabs of a terminal apart
    std::chrono::steady_clock::time_point m_since;
    std::chrono::steady_clock::time_point m_pasted;
};
