#pragma once

#include <QString>

/// How the last text that was written in a window ends. Stores none of the text.
class TextEnd
{
public:
    /// Whether the next word needs a space.
    bool needsSpace() const { return m_now.needsSpace; }
    /// Whether the user has typed the beginning of a sentence: up to a letter, a digit, or a comma, and maybe spaces.
    bool isWithinSentence() const { return m_now.isWithinSentence; }
    /// Whether the last visible character is a comma, like the one after the greeting in a letter. Still true when text
    /// has been pasted below it.
    bool isBehindComma() const { return m_now.isBehindComma; }

    /// The user has typed this character, or deleted one (`\b`). A line break stands for everything else.
    void type(char32_t character);
    /// Something was pasted. If the text is empty, pasting has failed after all.
    void paste(const QString& text);
    /// Takes back the last paste. After anything else, nobody knows where undoing leads.
    void undo() { m_now = std::exchange(m_beforePaste, {}); }

    TextEnd() = default;
    explicit TextEnd(bool needsSpace) : m_now{.needsSpace = needsSpace} {}

private:
    struct State
    {
        bool needsSpace = false;
        bool isWithinSentence = false;
        bool isBehindWord = false; ///< if the last character is deleted, such as a period
        bool isBehindComma = false;
    };
    State m_now;
    State m_beforePaste;
};
