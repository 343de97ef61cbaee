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
        const QWindow* own = QGuiApplication::topLevelAt(QCursor::pos());
        if (!own || own->winId() == m_window)
            m_window = 0;
    });
    // Only the last key tells for whom it was.
    connect(qGuiApp, &QGuiApplication::focusWindowChanged, this, [this] {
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
    m_window = needsBlankBehind(text) ? window : 0;
    m_since = before;
}

QString NextSentence::apart(const QString& text, quint32 window) const
{
    static const QRegularExpression noBlank(uR"(^(?:[\s.,;:!?…)]|\P{L}*%1))"_s.arg(letterWithoutBlanks),
                                            QRegularExpression::UseUnicodePropertiesOption);
    const bool follows = window != 0 && window == m_window && !hasTyped();
    return follows && !text.contains(noBlank) ? u' ' + text : text;
}
