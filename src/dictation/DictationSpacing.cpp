#include "dictation/DictationSpacing.h"

#include "base/text/LetterWithoutSpaces.h"
#include "dictation/DictationCheck.h"
#include "dictation/TargetContext.h"
#include "platform/KeyWatcher.h"

#include <QRegularExpression>

using namespace Qt::StringLiterals;

namespace {
/// What separates this text from a word before it.
QString separatorAfterWord(const QString& text)
{
    // A list starts on a new line, like its other items.
    static const QRegularExpression list(uR"(^(- |\d+\. ).*\n(?1))"_s);
    if (text.contains(list))
        return u"\n"_s;
    // Punctuation doesn't need a space before it, and some languages don't put spaces between words.
    static const QRegularExpression noSpaceNeeded(uR"(^(?:[\s.,;:!?…)]|\P{L}*%1))"_s.arg(letterWithoutSpaces),
                                                  QRegularExpression::UseUnicodePropertiesOption);
    return text.contains(noSpaceNeeded) ? QString() : u" "_s;
}

/// A reply may have no greeting: "We'll take it.\n\nBest regards." Or the last text was only the name below the
/// closing.
bool endsWithClosing(const QString& text, const Application& application)
{
    static const QRegularExpression closing(uR"((?:^|[.?。]\s*\n\s*)\n(?=\p{L})[^\n.?]{2,40}(?:\n[^\n]{1,40}){0,2}$)"_s,
                                            QRegularExpression::UseUnicodePropertiesOption);
    return isCompleteEmail(text) || (kindOfTarget(application) == ApplicationKind::mail && text.contains(closing));
}

/// "- milk\n- bread" ends with an item that isn't a sentence, so the next one doesn't belong to it.
bool endsWithShortItem(const QString& text)
{
    static const QRegularExpression items(uR"((?:^|\n)(- |\d+\. ).*\n(?1).*[\p{L}\p{N})]$)"_s,
                                          QRegularExpression::UseUnicodePropertiesOption);
    return text.contains(items);
}

/// What separates this text from the last one.
QString separatorAfter(const QString& last, const QString& text, const Application& application)
{
    if (!needsSpaceAfter(last))
        return {};
    if (endsWithClosing(last, application)) {
        // A name belongs directly below the closing, and other text into a new paragraph.
        static const QRegularExpression name(uR"(^[^\n.?!。]{1,40}$)"_s);
        return text.contains(name) ? u"\n"_s : u"\n\n"_s;
    }
    const bool continuesItem = text.isEmpty() || text.front().isLower() || text.front().isPunct();
    if (!continuesItem && endsWithShortItem(last))
        return last.contains(u"\n\n"_s) ? u"\n\n"_s : u"\n"_s;
    return separatorAfterWord(text);
}
} // namespace

void DictationSpacing::notePaste(const QString& text, const Application& application,
                                 std::chrono::steady_clock::time_point before)
{
    m_lastText = text;
    m_target = application;
    m_pasteTime = before;
}

bool DictationSpacing::isAfterLastPaste(const Application& application) const
{
    // Compare the process, too, because another program's window can reuse the ID of a closed one.
    return application.window != 0 && application.window == m_target.window &&
           application.processId == m_target.processId && KeyWatcher::shared().lastInputIn(application) <= m_pasteTime;
}

QString DictationSpacing::separated(const QString& text, const Application& application) const
{
    return isAfterLastPaste(application) ? separatorAfter(m_lastText, text, application) + text : text;
}

QString DictationSpacing::separatedCommand(const QString& command, const Application& terminal) const
{
    if (!isAfterLastPaste(terminal))
        return command;
    return (m_lastText.endsWith(u'&') ? u" "_s : u"; "_s) + command; // & also ends a command
}

QString DictationSpacing::apartFromWord(const QString& text, const Application& application)
{
    return KeyWatcher::shared().textBefore(application).needsSpace() ? separatorAfterWord(text) + text : text;
}
