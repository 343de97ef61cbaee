#pragma once

#include "platform/Application.h"

#include <chrono>
#include <QObject>

/// Separates consecutive dictations. People dictate one sentence after another without pressing a key in between. They
/// also request commands one by one.
class NextSentence : public QObject
{
public:
    NextSentence();

    /// The text was pasted into this application, after the time `before`.
    void notePaste(const QString& text, const Application& application, std::chrono::steady_clock::time_point before);

    /// Returns the text with a space before it, if it would run into the last one. This assumes that the caret is still
    /// after the last text, which is true until the user presses a key or a button, except in Quorin's other windows.
    QString apart(const QString& text, const Application& application) const;
    /// Like `apart`, but separates commands with a semicolon. A click doesn't move the caret in a terminal, but any
    /// shortcut may end the line.
    QString commandApart(const QString& command, const Application& terminal) const;
    /// Returns the text with a space before it, if it would run into what the user has just typed in this application.
    static QString apartFromTyped(const QString& text, const Application& application);

private:
    /// Whether a keystroke may have moved the caret.
    bool hasTyped() const;
    /// Whether anything may have moved the caret. Keys and clicks in other programs can't.
    bool hasWorkedThere() const;
    bool isBehindLast(const Application& application) const;

    QString m_last;
    Application m_target; ///< where the caret is still after the last text, or none
    bool m_isTerminal = false;
    QString m_title; ///< the window's title, which is different for each tab of a terminal
    std::chrono::steady_clock::time_point m_since;
    std::chrono::steady_clock::time_point m_pasted;
};
