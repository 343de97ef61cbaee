#include "dictation/DictationSpacing.h"

#include "base/text/LetterWithoutSpaces.h"
#include "base/text/Words.h"
#include "dictation/DictationCheck.h"
#include "dictation/TargetContext.h"
#include "platform/KeyWatcher.h"
#include "platform/PointerWatcher.h"
#include "platform/Workspace.h"
#include "ui/windows/Attention.h"

#include <QGuiApplication>
#include <QRegularExpression>
#include <QWindow>

using namespace Qt::StringLiterals;

namespace {
/// The window's title, without the mark for unsaved changes that editors such as Vim add soon after a paste.
QString titleOf(const Application& application)
{
    static const QRegularExpression mark(uR"(\s*[*+●•]\s*)"_s);
    return Workspace::shared().windowTitle(application).replace(mark, u" "_s).trimmed();
}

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

/// In some languages, a formal closing is a whole sentence: "Je vous prie d'agréer, Madame, mes salutations
/// distinguées." Unlike the rest of the email, it has none of the user's words, except those in the greeting.
bool endsWithAddedSentence(const QString& text, const QString& request)
{
    static const QRegularExpression mail(uR"(^([^\n]{1,60})(?<![.?])\n\s*\n[\s\S]+\n\s*\n(?=\p{L})([^\n]+)$)"_s);
    const QRegularExpressionMatch found = mail.match(text);
    QStringList words = wordsIn(found.captured(2), 4);
    words.removeIf([greeting = wordsIn(found.captured(1))](const QString& word) { return greeting.contains(word); });
    return !words.isEmpty() && !request.isEmpty() && countShared(words, wordsIn(request)) == 0;
}

/// "- milk\n- bread" ends with an item that isn't a sentence, so the next one doesn't belong to it.
bool endsWithShortItem(const QString& text)
{
    static const QRegularExpression items(uR"((?:^|\n)(- |\d+\. ).*\n(?1).*[\p{L}\p{N})]$)"_s,
                                          QRegularExpression::UseUnicodePropertiesOption);
    return text.contains(items);
}

/// What separates this text from the last one, which may have been written for a request.
QString separatorAfter(const QString& last, const QString& request, const QString& text, const Application& application)
{
    if (!needsSpaceAfter(last))
        return {};
    if (endsWithClosing(last, application) || endsWithAddedSentence(last, request)) {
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

DictationSpacing::DictationSpacing()
{
    connect(&PointerWatcher::shared(), &PointerWatcher::pressed, this, [this] {
        const QWindow* own = QGuiApplication::topLevelAt(PointerWatcher::shared().position());
        if (!isTerminal() && (!own || own->winId() == m_target.window) && wasActiveThere())
            m_target = {};
    });
    // Check for typed text whenever the focus changes, because only the most recent key's window is known.
    connect(qGuiApp, &QGuiApplication::focusWindowChanged, this, [this] {
        if (hasTyped())
            m_target = {};
    });
}

bool DictationSpacing::hasTyped() const
{
    const QWindow* own = QGuiApplication::focusWindow();
    const bool isOwnText = own && own->winId() == m_target.window;
    KeyWatcher& keys = KeyWatcher::shared();
    const auto typed = isTerminal() ? keys.lastKey() : keys.lastTyped();
    // Keys that the user typed in Quorin's other windows don't count.
    return typed >= m_pasteStart && (isTerminal() || wasActiveThere()) &&
           (isOwnText || !Attention::wasLastKeyInQuorin());
}

bool DictationSpacing::wasActiveThere() const
{
    return KeyWatcher::shared().lastActiveIn(m_target) > m_pasteEnd;
}

void DictationSpacing::notePaste(const QString& text, const Application& application,
                                 std::chrono::steady_clock::time_point before, const QString& request)
{
    m_lastText = text;
    m_lastRequest = request;
    m_target = application;
    m_windowTitle = titleOf(application);
    m_pasteStart = before;
    m_pasteEnd = {};
    if (hasTyped()) // the user typed while the text was being pasted
        m_target = {};
    m_pasteEnd = std::chrono::steady_clock::now();
}

bool DictationSpacing::isAfterLastPaste(const Application& application) const
{
    // Compare the process, too, because another program's window can reuse the ID of a closed one.
    return application.window != 0 && application.window == m_target.window &&
           application.processId == m_target.processId && !hasTyped() &&
           (!isTerminal() || titleOf(application) == m_windowTitle);
}

QString DictationSpacing::separated(const QString& text, const Application& application) const
{
    return isAfterLastPaste(application) ? separatorAfter(m_lastText, m_lastRequest, text, application) + text : text;
}

QString DictationSpacing::separatedCommand(const QString& command, const Application& terminal) const
{
    if (!isAfterLastPaste(terminal))
        return command;
    return (m_lastText.endsWith(u'&') ? u" "_s : u"; "_s) + command; // & also ends a command
}

QString DictationSpacing::apartFromNeighbors(const QString& text, const Application& application)
{
    KeyWatcher& keys = KeyWatcher::shared();
    const QString separated = keys.isAfterWord(application) ? separatorAfterWord(text) + text : text;
    return keys.isBeforeWord(application) && needsSpaceAfter(text) ? separated + u' ' : separated;
}
