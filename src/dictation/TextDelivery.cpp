#include "dictation/TextDelivery.h"

#include "base/Log.h"
#include "dictation/MarkdownRemoval.h"
#include "dictation/overlay/RecordingOverlayController.h"
#include "dictation/Replacement.h"
#include "dictation/SavedClipboard.h"
#include "dictation/TargetContext.h"
#include "dictation/TerminalCommandSafetyChecker.h"
#include "dictation/TextPlace.h"
#include "dictation/UnpastedTexts.h"
#include "platform/KeyPermission.h"
#include "ui/markdown/MarkdownForClipboard.h"
#include "ui/markdown/parsing/MarkdownLine.h"
#include "ui/windows/Alert.h"

using namespace Qt::StringLiterals;

namespace {
/// If a command could destroy something, the user has to agree before it's pasted.
Task<bool> mayPaste(QString command, Attention attention, std::stop_token stop)
{
    const QStringList warnings = TerminalCommandSafetyChecker::checkCommand(command);
    if (warnings.isEmpty())
        co_return true;
    const QString list = u"• "_s + warnings.join(u"\n• "_s);
    const auto answer = co_await ask({.title = qtTrId("terminal.dangerous.title"),
                                      .message = qtTrId("terminal.dangerous.message").arg(command, list),
                                      .choices = {qtTrId("terminal.dangerous.pasteAnyway")},
                                      .style = Alert::Style::destructive,
                                      .avoidsFocus = !attention.isUserWaiting()},
                                     nullptr, stop);
    co_return answer.has_value();
}

/// Doesn't wait until the user has read the message, or it would hold up the next dictation.
void reportUnpasted(const QString& text, const Transcript& transcript, Obstacle obstacle,
                    const Pasteboard::Contents& userCopy)
{
    if (obstacle == Obstacle::notAccepted && !transcript.selection.isEmpty())
        obstacle = Obstacle::notReplaced;
    if (obstacle == Obstacle::noKeys)
        Q_EMIT KeyPermission::shared().permissionNeeded();
    start(showUnpasted(text, obstacle, transcript.attention, userCopy), "reporting text that wasn't pasted");
}

/// If the application supports tables, a table is pasted as one.
Pasteboard::Contents withTables(const FormattingContext& context, const QString& text)
{
    const bool isForMail = context.appType.kind == TextFormat::email;
    return isCode(context) ? Pasteboard::ofText(text) : tablesForClipboard(text, isForMail);
}

/// Whether the text will be part of a file with code, and not a command.
bool isForCodeFile(const FormattingContext& context)
{
    return isCode(context) && context.appType.kind != TextFormat::terminal;
}

/// Whether the editor indents the first line that's pasted, and moves the others along.
bool indentsPastedCode(const Application& editor)
{
    return editor.bundleIdentifier == u"org.qt-project.qtcreator" ||
           editor.nativeIdentifier.startsWith(u"jetbrains", Qt::CaseInsensitive);
}

/// Leaves the text on the clipboard. If there's an obstacle, the user is told why.
Task<bool> copy(QString text, Transcript transcript, std::optional<Obstacle> obstacle, std::stop_token stop)
{
    const auto borrowed = co_await Pasteboard::shared().borrow();
    if (stop.stop_requested())
        co_return false;
    Pasteboard::Contents userCopy;
    if (obstacle)
        userCopy = co_await SavedClipboard::shared().remember();
    // The user will paste the text into this application themselves.
    const FormattingContext context = createFormattingContext(transcript.target, {});
    if (obstacle == Obstacle::placeLeft && !isCode(context))
        text = DictationSpacing::continued(text, transcript);
    if (!co_await Pasteboard::shared().setContents(withTables(context, text),
                                                   transcript.target.value_or(Application())))
        obstacle = Obstacle::clipboardHeld;
    if (obstacle)
        reportUnpasted(text, transcript, *obstacle, userCopy);
    co_return !obstacle;
}

/// `cells` replaces the selected cells, if there are any.
Pasteboard::Contents contentsFor(const Selection& selection, const QString& text, const FormattingContext& context,
                                 const Pasteboard::Contents& cells)
{
    const Pasteboard::Contents contents = withTables(context, text);
    const bool hasTable = contents.contains(u"text/html"_s);
    // A table doesn't fit into a single cell, so it begins there. The spreadsheet asks before it replaces the others.
    if (!cells.isEmpty() && (!hasTable || hasSeveralCells(selection.text)))
        return cells;
    const bool hasNewParagraphs = text.count(u"\n\n"_s) > selection.text.count(u"\n\n"_s);
    return selection.isList && !hasTable && !hasNewParagraphs ? listForClipboard(text) : contents;
}
} // namespace

TextDelivery& TextDelivery::shared()
{
    static auto* const instance = new TextDelivery;
    return *instance;
}

Selection TextDelivery::remainingSelection(const Transcript& transcript) const
{
    Selection selection = transcript.selection;
    if (!transcript.target || m_pasteTimes.value(transcript.target->window) <= transcript.since)
        return selection;
    if (selection.kind != Selection::Kind::cells)
        return {};
    selection.isUnread = true; // the cells are still selected, but have another text now
    return selection;
}

void TextDelivery::notePaste(const QString& text, const Application& application,
                             std::chrono::steady_clock::time_point before)
{
    m_spacing.notePaste(text, application, before);
    m_pasteTimes[application.window] = before;
}

QString TextDelivery::fitted(const Transcript& transcript, const QString& text, const FormattingContext& context) const
{
    const Application target = transcript.target.value_or(Application());
    const bool isForCode = isForCodeFile(context);
    if (context.appType.kind == TextFormat::terminal)
        return m_spacing.separatedCommand(text, target);
    if (transcript.selection.isEmpty() && isForCode)
        return m_spacing.isAfterLastPaste(target) ? u'\n' + text : text;
    if (transcript.selection.kind == Selection::Kind::cells)
        return replacementForCells(transcript.selection.text, text);
    if (transcript.selection.isEmpty())
        return m_spacing.separated(text, target);
    const QString& selected = transcript.selection.text;
    const QString placed = replacementFor(isForCode && indentsPastedCode(target) ? unindented(selected) : selected,
                                          isForCode ? text : DictationSpacing::replacing(text, transcript), isForCode);
    // When Writer pastes text, it drops the last line break, and then the next paragraph would follow on the same line.
    const bool losesLineBreak = target.bundleIdentifier == u"libreoffice-writer" && placed.endsWith(u'\n');
    return losesLineBreak ? placed + u'\n' : placed;
}

Task<bool> TextDelivery::pasteResult(Transcript transcript, QString text, Way way, std::stop_token stop)
{
    if (way == Way::clipboard)
        co_return co_await copy(text, transcript, {}, stop);
    const std::optional<Application>& target = transcript.target;
    // Not earlier: if the user has quit Vim since their request, several lines of text would run as commands.
    const FormattingContext context = createFormattingContext(target, {});
    text = withoutMarkdown(text, transcript, context);
    if (transcript.isForTerminal())
        transcript.selection = {}; // the text always goes to the cursor
    text = fitted(transcript, text, context);
    if (transcript.isForTerminal()) {
        // In a terminal, other control characters act as keys, and some of them run the line.
        const bool isCommand = context.appType.kind == TextFormat::terminal;
        if (isCommand)
            text.replace(u'\t', u' ');
        text.removeIf([](QChar c) { return c.category() == QChar::Other_Control && !u"\t\n\r"_s.contains(c); });
        // A line break at the end would run the command.
        while (!text.isEmpty() && text.back().isSpace())
            text.chop(1);
        if (isCommand && !co_await mayPaste(text, transcript.attention, stop))
            co_return false;
    } else if (const std::optional<Obstacle> obstacle = co_await obstacleTo(transcript, stop)) {
        co_return co_await copy(text, transcript, obstacle, stop);
    }
    if (stop.stop_requested())
        co_return false;
    // What the user has done until now doesn't matter, for example if the selected text still is.
    transcript.since = std::chrono::steady_clock::now();
    transcript.page = Workspace::shared().windowTitle(target.value_or(Application()));
    using Kind = Selection::Kind;
    const Kind kind = transcript.selection.kind;
    const Selection::CellReplacement cells = transcript.selection.replaceCells(text);
    if (kind == Kind::cells && cells.contents.isEmpty())
        co_return co_await copy(text, transcript, Obstacle::cells, stop);
    if (kind == Kind::tableCells)
        co_return co_await copy(text.trimmed(), transcript, Obstacle::notReplaced, stop);
    const bool replacesSelection = !transcript.selection.isEmpty();
    if (replacesSelection)
        Q_EMIT replacing(transcript);
    const auto before = std::chrono::steady_clock::now();
    if (way == Way::editorOrKeys && m_deliverToEditor && target &&
        co_await m_deliverToEditor(text, target->bundleIdentifier)) {
        logLine(u"[Quorin] Voice result routed to the VSCode extension"_s);
        notePaste(text, *target, before);
        co_return true;
    }
    const bool replacesCells = replacesSelection && kind == Kind::cells;
    if (!co_await paste(text, transcript, context, stop, replacesCells ? cells.contents : Pasteboard::Contents()))
        co_return false;
    const bool isUncertain = Pasteboard::shared().isPasteUncertain();
    if (replacesSelection && !replacesCells && text != transcript.selection.text &&
        co_await isStillSelected(transcript))
        co_return co_await copy(text, transcript, Obstacle::notAccepted, stop);
    if (isUncertain) {
        RecordingOverlayController::shared().showDoubt();
        co_return false;
    }
    QString note;
    if (replacesSelection && kind == Kind::formatted)
        note = qtTrId("paste.formatLost");
    else if (replacesCells)
        note = cells.isComplete ? qtTrId("paste.formulaLost") : qtTrId("paste.numbersKept");
    RecordingOverlayController::shared().showNote(note);
    co_return true;
}

Task<std::optional<QString>> TextDelivery::placed(Transcript transcript, QString code)
{
    const Application editor = transcript.target.value_or(Application());
    const QString selected = transcript.selection.text;
    const bool isWholeLine = MarkdownLine::indentation(selected) > 0 || selected.trimmed().contains(u'\n');
    const bool staysInLine = !selected.isEmpty() && !code.trimmed().contains(u'\n');
    if (indentsPastedCode(editor) || isWholeLine || staysInLine) { // `fitted` has already indented the code
        m_indentation = indentationOf(selected);
        co_return code;
    }
    if (!selected.isEmpty() || !m_spacing.isAfterLastPaste(editor)) {
        const Visit visit(transcript);
        const auto line =
            co_await visit.begin() ? co_await Pasteboard::shared().currentLine(editor, selected) : QString();
        co_await visit.end();
        if (!line)
            co_return line;
        m_indentation = line->first(MarkdownLine::indentation(*line));
    }
    co_return codeInLine(m_indentation, code);
}

Task<bool> TextDelivery::paste(QString text, Transcript transcript, std::optional<FormattingContext> context,
                               std::stop_token stop, Pasteboard::Contents cells)
{
    const Application application = transcript.target.value_or(Application());
    const Selection& selection = transcript.selection;
    Pasteboard& pasteboard = Pasteboard::shared();
    const auto began = std::chrono::steady_clock::now();
    co_await transcript.attention.waitForPause(stop);
    // If an application is still copying its selection, wait, or it would paste that copy instead of this text.
    const auto borrowed = co_await pasteboard.borrow();
    if (stop.stop_requested())
        co_return false;
    Pasteboard::Contents userCopy;
    if (context)
        userCopy = co_await SavedClipboard::shared().remember();
    const bool isForCode = context && isForCodeFile(*context);
    if (context && !isForCode && selection.isEmpty() && selection.kind != Selection::Kind::cells)
        text = DictationSpacing::continued(text, transcript);
    const std::optional<QString> code = isForCode ? co_await placed(transcript, text) : text;
    text = code.value_or(text);
    const bool isOnClipboard = co_await pasteboard.setContents(
        context ? contentsFor(selection, text, *context, cells) : Pasteboard::ofText(text), application);
    const Visit visit(transcript);
    const bool isActive = isOnClipboard && code && pasteboard.canPaste() && co_await visit.begin();
    // Check this last, because the steps above can take seconds. A new selection would be replaced.
    const bool hasMoved = isActive && ((!selection.isEmpty() && pasteboard.lastTouched(application, false) > began) ||
                                       co_await hasUserMoved(transcript, stop));
    std::optional<Task<>> end;
    const auto pressed = std::chrono::steady_clock::now();
    const bool wasPasted = isActive && !hasMoved && !stop.stop_requested() &&
                           co_await pasteboard.pasteInto(application, [&] { end = visit.end(); });
    if (isActive)
        co_await (end ? std::move(*end) : visit.end());
    // If the text replaces a selection, reading the selection again will show whether it has worked.
    const bool isUncertain = wasPasted && pasteboard.isPasteUncertain();
    if (isUncertain && selection.isEmpty()) {
        RecordingOverlayController::shared().showDoubt();
        co_return false;
    }
    if (wasPasted) {
        notePaste(text, application, pressed);
    } else if (!stop.stop_requested()) {
        reportUnpasted(text, transcript,
                       !isOnClipboard                        ? Obstacle::clipboardHeld
                       : !hasMoved && !pasteboard.canPaste() ? Obstacle::noKeys
                       : !hasMoved && isActive               ? Obstacle::notAccepted
                                                             : Obstacle::placeLeft,
                       userCopy);
        co_return false;
    }
    if (isOnClipboard && !isUncertain)
        SavedClipboard::shared().restoreAfterPaste(text, pressed, userCopy);
    co_return wasPasted;
}
