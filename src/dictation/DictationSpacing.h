#pragma once

#include "dictation/Transcript.h"

#include <chrono>
#include <QHash>

/// Keeps consecutive dictations separated. People often dictate one sentence after another without pressing a key, or
/// ask for one terminal command after another.
class DictationSpacing
{
public:
    using TimePoint = std::chrono::steady_clock::time_point;

    static DictationSpacing& shared();

    /// Call this after pasting text into an application. `before` is a time shortly before the paste.
    void notePaste(const QString& text, const Application& target, TimePoint before);
    /// Call this if the user has to paste the text themselves. It's part of what they're writing, but the cursor isn't
    /// after it.
    void noteUnpasted(const QString& text, const Transcript& transcript);
    /// The earliest possible time if there was no paste.
    TimePoint lastPasteIn(quint32 window) const { return m_lastPastes.value(window).moment; }

    /// Returns the text, with a space before it if it would run into the last one, or with a line break if it's a list.
    QString separated(const QString& text, const Application& application) const;
    /// Like `separated`, but after this text instead of the last one that was pasted there.
    QString separatedFrom(const QString& before, const QString& text, const Application& application) const;
    /// Like `separated`, but separates commands with a semicolon.
    QString separatedCommand(const QString& command, const Application& terminal) const;
    /// Whether the cursor is still right after the last text that was pasted there. See `KeyWatcher::lastInputIn`.
    bool isAfterLastPaste(const Application& application) const { return textBefore(application).has_value(); }
    /// Whether the user is writing a text: Quorin has written in that window before, and in a browser, on that page, or
    /// they've just typed the greeting of a letter.
    bool isWithinText(const Transcript& transcript) const;
    /// Returns the text as it goes on after what was typed or pasted there: after a word, with a space before it, and
    /// within a sentence, without a capital letter.
    static QString continued(const QString& text, const Transcript& transcript);
    /// Returns the text as it replaces the selected words. If they begin with a small letter, so do the dictated ones,
    /// and if they have no period, a single dictated sentence has none, either.
    static QString replacing(const QString& text, const Transcript& transcript);

private:
    /// The last text that was pasted there, if the cursor is still right after it.
    std::optional<QString> textBefore(const Application& application) const;

    struct Paste
    {
        QString text;
        qint64 processId = 0; ///< another program's window can reuse the ID of a closed one
        QString page;         ///< the title of the window
        TimePoint moment = TimePoint::min();
        bool isLetter = false; ///< the first text there was a greeting
    };
    QHash<quint32, Paste> m_lastPastes; ///< by window
};
