#pragma once

#include <QString>

/// Tells whether the word after a typed text needs a space. It remembers only that, and no letter of the text.
class TypedText
{
public:
    TypedText() = default;
    explicit TypedText(const QString& text);

    void add(char32_t character);
    void removeLast() { m_needsSpace >>= 1; }
    void forget() { m_needsSpace = 0; }
    bool needsSpace() const { return m_needsSpace & 1; }

private:
    quint64 m_needsSpace = 0; ///< after each of the last characters; the lowest bit is the newest
};
