#pragma once

#include "platform/Application.h"

#include <chrono>
#include <QObject>

/// Keeps consecutive dictations separated. People often dictate one sentence after another without pressing a key, or
/// ask for one terminal command after another.
class DictationSpacing : public QObject
{
public:
    DictationSpacing();

    /// Call this after pasting text into an application. `before` is a time shortly before the paste. `request` is what
    /// the user said if a model has written the text.
    void notePaste(const QString& text, const Application& application, std::chrono::steady_clock::time_point before,
                   const QString& request = {});

    /// Returns the text, with a space before it if it would run into the last one, or with a line break if it's a list.
    /// Assumes that the caret is still after the last text until the user types or clicks in the same application.
    QString separated(const QString& text, const Application& application) const;
    /// Like `separated`, but separates commands with a semicolon. A click doesn't move the caret in a terminal, but any
    /// shortcut may end the line.
    QString separatedCommand(const QString& command, const Application& terminal) const;
    /// Whether the caret is still right after the last text.
    bool isAfterLastPaste(const Application& application) const;
    /// Returns the text with a space before or after it, if it would run into the words around the cursor in this
    /// application.
    static QString apartFromNeighbors(const QString& text, const Application& application);

private:
    bool isTerminal() const { return m_target.kind == ApplicationKind::terminal; }
    /// Whether a keystroke may have moved the caret.
    bool hasTyped() const;
    /// Whether anything may have moved the caret. Keys and clicks in other programs can't.
    bool wasActiveThere() const;

    QString m_lastText;
    QString m_lastRequest;
    Application m_target;  ///< the application in which the caret is still right after the last text, if any
    QString m_windowTitle; ///< the window's title, which is different for each tab of a terminal
    std::chrono::steady_clock::time_point m_pasteStart;
    std::chrono::steady_clock::time_point m_pasteEnd;
};
