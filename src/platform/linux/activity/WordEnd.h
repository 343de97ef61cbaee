#pragma once

#include <QString>

/// Whether the last text that was written in a window ends with a word, so that the next one needs a space. Stores none
/// of the text.
class WordEnd
{
public:
    bool needsSpace() const { return m_needsSpace; }

    /// The user has typed this character.
    void type(char32_t character);
    /// Something was pasted. If the text is empty, pasting has failed after all.
    void paste(const QString& text);
    /// Takes back the last paste. After anything else, nobody knows where undoing leads.
    void undo() { *this = WordEnd(m_neededSpaceBeforePaste); }

    WordEnd() = default;
    explicit WordEnd(bool needsSpace) : m_needsSpace(needsSpace) {}

private:
    bool m_needsSpace = false;
    bool m_neededSpaceBeforePaste = false;
};
