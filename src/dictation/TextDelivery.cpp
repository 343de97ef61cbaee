#include "dictation/TextDelivery.h"

#include "base/Log.h"
#include "dictation/Replacement.h"
#include "dictation/SelectedText.h"
#include "dictation/TargetContext.h"
#include "dictation/TerminalCommandSafetyChecker.h"
#include "dictation/UnpastedTexts.h"
#include "platform/KeyWatcher.h"
#include "platform/Pasteboard.h"
#include "platform/SessionLock.h"
#include "platform/Workspace.h"
#include "ui/windows/Alert.h"

#include <QRegularExpression>

using namespace Qt::StringLiterals;

namespace {
/// A command that could destroy something is pasted only if the user says so.
Task<bool> isWanted(QString command, Attention asked, std::stop_token stop)
{
    const QStringList warnings = TerminalCommandSafetyChecker::checkCommand(command);
    if (warnings.isEmpty())
        co_return true;
    const QString list = u"• "_s + warnings.join(u"\n• "_s);
    const auto answer = co_await ask({.title = qtTrId("terminal.dangerous.title"),
                                      .message = qtTrId("terminal.dangerous.message").arg(command, list),
                                      .choices = {qtTrId("terminal.dangerous.pasteAnyway")},
                                      .style = Alert::Style::destructive,
                                      .isLate = !asked.isHeld()},
                                     nullptr, stop);
    co_return answer.has_value();
}

// Why a text isn't pasted, as the user reads it.
constexpr auto notTaken = QT_TRID_NOOP("paste.failed.message");
constexpr auto otherPage = QT_TRID_NOOP("paste.otherPage.message");

/// Not awaited: the next dictation need not wait until this has been read.
void tellUnpasted(const QString& text, bool isOnClipboard, const Attention& asked, const char* reason)
{
    start(showUnpasted(text, isOnClipboard ? qtTrId(reason) : QString(), !asked.isHeld() || reason == otherPage),
          "telling that a text couldn't be pasted");
}

/// Whether somebody who has turned to other work since they asked is to go on there.
bool isElsewhere(const std::optional<Application>& front, const Application& target, const Attention& asked)
{
    return front && front->window != target.window && front->window != asked.window();
}

/// Whether the user has turned to another tab or file in the same window. Its title tells, of which only words count,
/// such as "letter2": pages put numbers and dots there by themselves. Some also blink for a while with other words.
Task<bool> showsOtherPage(Transcript transcript, std::stop_token stop)
{
    static const QRegularExpression others(uR"([^\p{L}\d]+|(?<![\p{L}\d])\d+)"_s,
                                           QRegularExpression::UseUnicodePropertiesOption);
    const Application target = transcript.target.value_or(Application());
    const auto isOther = [&] {
        return QString(transcript.page).remove(others) != Workspace::shared().windowTitle(target).remove(others);
    };
    // A key with Alt, by which some programs change tabs, touches none of them.
    const bool isTouched = Pasteboard::shared().lastTouched(target, false) > transcript.since ||
                           KeyWatcher::shared().lastTyped() > transcript.asked.since();
    const bool hasPages = target.kind != ApplicationKind::terminal; // its title follows the running command
    for (int attempt = 0; hasPages && isTouched && isOther(); ++attempt) {
        if (attempt == 30 || !co_await sleepFor(50ms, stop))
            co_return true;
    }
    co_return false;
}

/// Why the text can't go there any more, or null. It has to find the selection that it is to change. One that the user
/// has made since they asked stays: the caret is then put behind it.
Task<const char*> obstacle(Transcript transcript, std::stop_token stop)
{
    Pasteboard& pasteboard = Pasteboard::shared();
    const std::optional<Application> front = Workspace::shared().frontmostApplication();
    const Application target = transcript.target ? *transcript.target : front.value_or(Application());
    const bool isChange = !transcript.selection.isEmpty();
    if (pasteboard.lastTouched(target, isChange) <= transcript.since || SessionLock::shared().isLocked())
        co_return co_await showsOtherPage(transcript, stop) ? otherPage : nullptr;
    QString selection;
    std::chrono::steady_clock::time_point since;
    do {
        co_await transcript.asked.typingPaused(stop);
        if (co_await showsOtherPage(transcript, stop))
            co_return otherPage;
        if (stop.stop_requested() || !co_await Workspace::shared().activate(target))
            co_return nullptr; // which the paste will notice, too
        since = std::chrono::steady_clock::now();
        selection = co_await captureSelectedText(target, {}, stop);
    } while (pasteboard.lastTouched(target, false) > since);
    const bool isThere = selection == transcript.selection || (!isChange && pasteboard.leaveSelection(target));
    if (isElsewhere(front, target, transcript.asked))
        co_await Workspace::shared().activate(*front);
    co_return isThere ? nullptr : notTaken;
}
} // namespace

TextDelivery& TextDelivery::shared()
{
    static auto* const instance = new TextDelivery;
    return *instance;
}

QString TextDelivery::fitted(const Transcript& transcript, const QString& text) const
{
    const Application target = transcript.target.value_or(Application());
    // There it goes to the prompt, whatever is marked.
    if (target.kind == ApplicationKind::terminal)
        return m_sentences.commandApart(text, target.window);
    const bool isForCode = isCode(createFormattingContext(transcript));
    if (transcript.selection.isEmpty() && !isForCode)
        return m_sentences.apart(text, target.window);
    const QString placed = inPlaceOf(transcript.selection, text, isForCode);
    // Writer leaves out the last line break of what it pastes, and the next paragraph would follow on the same line.
    const bool losesBreak = target.bundleIdentifier == u"libreoffice-writer" && placed.endsWith(u'\n');
    return losesBreak ? placed + u'\n' : placed;
}

Task<bool> TextDelivery::pasteResult(Transcript transcript, QString text, Way way, std::stop_token stop)
{
    const std::optional<Application>& target = transcript.target;
    text = fitted(transcript, text);
    if (target && target->kind == ApplicationKind::terminal) {
        // Other control characters are keys there, of which some run the line.
        text.replace(u'\t', u' ');
        text.removeIf([](QChar c) { return c.category() == QChar::Other_Control && c != u'\n' && c != u'\r'; });
        // A line break at the end would run the command.
        while (!text.isEmpty() && text.back().isSpace())
            text.chop(1);
        if (!co_await isWanted(text, transcript.asked, stop))
            co_return false;
    } else if (const char* const reason = co_await obstacle(transcript, stop)) {
        const auto borrowed = co_await Pasteboard::shared().borrow();
        if (!stop.stop_requested())
            tellUnpasted(text, co_await Pasteboard::shared().setText(text), transcript.asked, reason);
        co_return false;
    }
    if (stop.stop_requested())
        co_return false;
    const auto before = std::chrono::steady_clock::now();
    if (way == Way::editorOrKeys && m_deliverToEditor && target &&
        co_await m_deliverToEditor(text, target->bundleIdentifier)) {
        logLine(u"[Quorin] Voice result routed to the VSCode extension"_s);
        m_sentences.notePaste(text, target->window, before);
        co_return true;
    }
    co_return co_await pasteByKeys(text, transcript, stop);
}

Task<bool> TextDelivery::pasteByKeys(QString text, Transcript transcript, std::stop_token stop)
{
    const std::optional<Application>& target = transcript.target;
    Pasteboard& pasteboard = Pasteboard::shared();
    co_await transcript.asked.typingPaused(stop);
    // An application that has yet to copy its selection would paste that.
    const auto borrowed = co_await pasteboard.borrow();
    if (stop.stop_requested())
        co_return false;
    const bool isOther = co_await showsOtherPage(transcript, stop);
    const bool isKept = co_await pasteboard.setText(text);
    const std::optional<Application> front = Workspace::shared().frontmostApplication();
    const bool goesBack = target && isElsewhere(front, *target, transcript.asked);
    // The keys would write into the field for the password.
    const bool isThere =
        !isOther && !SessionLock::shared().isLocked() && (!target || co_await Workspace::shared().activate(*target));
    if (isKept && isThere && !stop.stop_requested()) {
        const auto before = std::chrono::steady_clock::now();
        const Application application = target.value_or(Application());
        // The keys have been sent when this returns: what the user types next isn't meant for the target.
        Task<bool> pasted = pasteboard.pasteInto(application);
        if (goesBack)
            co_await Workspace::shared().activate(*front);
        if (co_await pasted) {
            m_sentences.notePaste(text, application.window, before);
            co_return true;
        }
    }
    if (stop.stop_requested())
        co_return false;
    tellUnpasted(text, isKept, transcript.asked, isOther ? otherPage : notTaken);
    co_return false;
}
