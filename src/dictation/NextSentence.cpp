#include "dictation/NextSentence.h"

#include "platform/KeyWatcher.h"
#include "platform/PointerWatcher.h"

#include <QRegularExpression>

using namespace Qt::StringLiterals;

namespace {
bool matches(const QString& text, const QString& pattern)
{
    return text.contains(QRegularExpression(pattern, QRegularExpression::UseUnicodePropertiesOption));
}
} // namespace

NextSentence::NextSentence()
{
    connect(&PointerWatcher::shared(), &PointerWatcher::pressed, this, [this] { m_window = 0; });
}

void NextSentence::notePaste(const QString& text, quint32 window, std::chrono::steady_clock::time_point before)
{
    const bool needsBlank = !matches(text, uR"((?:\s|%1\P{L}*)$)"_s.arg(letterWithoutBlanks));
    m_window = needsBlank ? window : 0;
    m_since = before;
}

QString NextSentence::apart(const QString& text, quint32 window) const
{
    const bool follows = window != 0 && window == m_window && KeyWatcher::shared().lastTyped() < m_since;
    return follows && !matches(text, uR"(^(?:[\s.,;:!?…)]|\P{L}*%1))"_s.arg(letterWithoutBlanks)) ? u' ' + text : text;
}
