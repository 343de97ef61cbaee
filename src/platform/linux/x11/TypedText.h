#pragma once

#include "base/Task.h"

#include <functional>
#include <optional>
#include <QList>
#include <QString>

/// Tracks whether there has to be a space between the text right before the caret and the next word. Stores only that,
/// and none of the letters.
class TypedText
{
public:
    TypedText() = default;
    explicit TypedText(const QString& text);

    void add(char32_t character);
    void removeLast();
    void removeWord();
    void forget() { *this = {}; }
    /// The caret has moved within its line.
    void leaveLineEnd();
    /// The caret has moved to the end of its line, where it may have been before.
    void returnToLineEnd();
    bool needsSpace() const { return m_needsSpace & 1; }
    /// Whether that's only because of a single letter.
    bool isAfterSingleLetter() const { return (m_needsSpace & 0b11) == 0b01; }

    /// Whether a character was typed right before the caret, so that the next one doesn't begin the line.
    bool isWithinLine() const { return m_isWithinLine; }

    /// Whether there's a word right after the caret. Only known if the program has reported it.
    bool isBeforeWord() const { return m_isBeforeWord; }

    /// The program has reported whether there are words right next to the caret.
    void correct(bool isAfterWord, bool isBeforeWord)
    {
        m_needsSpace = isAfterWord ? 0b11 : 0b10; // 0 is an unknown text
        m_isBeforeWord = isBeforeWord;
    }

    void paste(const QString& text);
    /// Takes back the last paste. If something else was the last change, undoing it may lead anywhere, so this forgets
    /// the text.
    void undo();
    /// Quorin has pasted this text. If it's empty, the paste has failed.
    void notePaste(const QString& text) { text.isEmpty() ? undo() : paste(text); }

    /// Whether the text right before the caret is still known, although somebody may have typed unnoticed at this time.
    bool isKnownSince(std::chrono::steady_clock::time_point typed) const { return m_knownSince > typed; }

    bool operator==(const TypedText&) const = default;

private:
    /// Something other than a paste has changed the text.
    void setText(quint64 needsSpace);

    quint64 m_needsSpace = 0; ///< one bit for each of the last characters. The lowest bit is for the newest
    bool m_isWithinLine = false;
    bool m_isBeforeWord = false;
    std::optional<bool> m_isWordAtLineEnd; ///< if the caret has left the end of the line
    QList<quint64> m_beforePastes;         ///< `m_needsSpace` before each paste since the last other change
    /// When the first of those pastes was made, or the caret returned to the end of its line.
    std::chrono::steady_clock::time_point m_knownSince;
};

/// The user has pasted something, and the clipboard shows what. `typed` returns the text of the window that received
/// it.
Task<> readPaste(std::function<TypedText&()> typed);
