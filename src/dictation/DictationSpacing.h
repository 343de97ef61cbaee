#pragma once

#include "platform/Application.h"

#include <chrono>

/// Keeps consecutive dictations separated. People often dictate one sentence after another without pressing a key, or
/// ask for one terminal command after another.
class DictationSpacing
{
public:
    /// Call this after pasting text into an application. `before` is a time shortly before the paste.
    void notePaste(const QString& text, const Application& application, std::chrono::steady_clock::time_point before);

    /// Returns the text, with a space before it if it would run into the last one, or with a line break if it's a list.
    QString separated(const QString& text, const Application& application) const;
    /// Like `separated`, but separates commands with a semicolon.
    QString separatedCommand(const QString& command, const Application& terminal) const;
    /// Whether the caret is still right after the last text, because the user hasn't done anything in that window
    /// since.
    bool isAfterLastPaste(const Application& application) const;
    /// Returns the text with a space before it, if it would run into a word that was typed or pasted there.
    static QString apartFromWord(const QString& text, const Application& application);

private:
    QString m_lastText;
    Application m_target; ///< where it was pasted
    std::chrono::steady_clock::time_point m_pasteTime;
};
