#pragma once

#include <QString>

/// Knows whether there has to be a space between the typed text and the next word. It doesn't remember any letters,
/// only this.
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
    quint64 m_needsSpace = 0; ///< one bit for each of the last characters. The lowest bit is for the newest
};
