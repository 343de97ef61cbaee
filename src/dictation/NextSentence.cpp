/*
 * Puts a space before a text, or a separator before a command, that would run into the last paste.
 * Each paste is recorded with its window and a time before it. Clicks and keys that may have moved
 * the caret make that record void.
 */
#include "dictation/NextSentence.h"

#include "base/text/LetterWithoutBlanks.h"
#include "platform/KeyWatcher.h"
#include "platform/PointerWatcher.h"
#include "ui/windows/Attention.h"

#include <QCursor>
#include <QGuiApplication>
#include <QRegularExpression>
#include <QWindow>

using namespace Qt::StringLiterals;

NextSentence::NextSentence()
{
    connect(&PointerWatcher::shared(), &PointerWatcher::pressed, this, [this] {
        // Null means the press was outside Quorin's windows. A press in another of its windows
        // leaves the caret alone.
        const QWindow* own = QGuiApplication::topLevelAt(PointerWatcher::shared().place());
        if (!own || own->winId() == m_window)
            m_window = 0;
    });
    // Only the last key tells for whom it was.
    connect(qGuiApp, &QGuiApplication::focusWindowChanged, this, [this] {
        // Settled now, because a later key in another of Quorin's windows would make `hasTyped`
        // false again.
        if (hasTyped())
            m_window = 0;
    });
}

bool NextSentence::hasTyped() const
{
    const QWindow* own = QGuiApplication::focusWindow();
    const bool isOwnText = own && own->winId() == m_window;
    return KeyWatcher::shared().lastTyped() >= m_since && (isOwnText || !Attention::wasLastKeyOwn());
}

void NextSentence::notePaste(const QString& text, quint32 window, std::chrono::steady_clock::time_point before)
{
    m_last = text;
    m_window = window;
    // Keys pressed while the paste is under way count as typed, too.
    m_since = before;
}

QString NextSentence::apart(const QString& text, quint32 window) const
{
    static const QRegularExpression noBlank(uR"(^(?:[\s.,;:!?…)]|\P{L}*%1))"_s.arg(letterWithoutBlanks),
                                            QRegularExpression::UseUnicodePropertiesOption);
    const bool isApart = !isBehindLast(window) || !needsBlankBehind(m_last) || text.contains(noBlank);
    return isApart ? text : u' ' + text;
}

QString NextSentence::commandApart(const QString& command, quint32 window) const
{
    if (!isBehindLast(window))
        return command;
    // After "make" comes "; ls", but after "sleep 5 &" only " ls", because shells reject "&;".
    return (m_last.endsWith(u'&') ? u" "_s : u"; "_s) + command; // which ends a command, too
}
