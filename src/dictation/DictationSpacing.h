#pragma once

#include "ai/prompts/FormattingContext.h"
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

    /// Returns the text as it follows what was dictated or typed before the cursor: after a word, with a space before
    /// it, and within a sentence, without a capital letter. A new paragraph or a line of code begins with a line break.
    /// Text that replaces something stays as it is.
    QString following(const QString& text, const Transcript& transcript, const FormattingContext& context) const;
    /// Like `following`, but after what was before the cursor when the user made their request. This is for text that
    /// they have to paste because they've moved the cursor since then.
    QString followingAtRequest(const QString& text, const Transcript& transcript) const;
    /// Returns the text as it follows this one, which is before the cursor or will be pasted together with it.
    QString followingText(const QString& before, const QString& text, const Transcript& transcript) const;
    /// Returns the command, with a semicolon before it if the last one hasn't been run yet.
    QString followingCommand(const QString& command, const Application& terminal) const;
    /// Returns the text as it replaces the selected words. If they begin with a small letter, so do the dictated ones,
    /// and if they have no period, a single dictated sentence has none, either.
    static QString replacing(const QString& text, const Transcript& transcript);
    /// Whether the cursor is still right after the last text that was pasted there. See `KeyWatcher::lastInputIn`.
    bool isAfterLastPaste(const Application& application) const { return textBefore(application).has_value(); }
    /// Whether the user is writing a text: Quorin has written in that window before, and in a browser, on that page, or
    /// they've just typed the greeting of a letter.
    bool isWithinText(const Transcript& transcript) const;

private:
    /// The last text that was pasted there, if the cursor is still right after it.
    std::optional<QString> textBefore(const Application& application) const;

    struct Paste
    {
        QString text;
        qint64 processId = 0; ///< another program's window can reuse the ID of a closed one
        QString page;         ///< the title of the window
        TimePoint moment = TimePoint::min();
        bool isLetter = false; ///< a text there began with a greeting, or was below one
    };
    QHash<quint32, Paste> m_lastPastes; ///< by window
};
