#include "dictation/TextDelivery.h"

#include "base/Log.h"
#include "dictation/MarkdownRemoval.h"
#include "dictation/overlay/RecordingOverlayController.h"
#include "dictation/Replacement.h"
#include "dictation/Salutations.h"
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
using Stage = RecordingOverlayController::Stage;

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
    if (transcript.selection.isEmpty())
        DictationSpacing::shared().noteUnpasted(text, transcript);
    start(showUnpasted(text, obstacle, transcript, userCopy), "reporting text that wasn't pasted");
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
    // The user will paste the text into this application themselves.
    const FormattingContext context = createFormattingContext(transcript.target, {});
    Pasteboard::Contents userCopy;
    if (obstacle) {
        userCopy = co_await SavedClipboard::shared().remember();
        const std::optional<QString> all = behindUnpasted(text, transcript);
        text = all ? *all : DictationSpacing::shared().followingAtRequest(text, transcript);
    }
    if (!co_await Pasteboard::shared().setContents(withTables(context, text),
                                                   transcript.target.value_or(Application())))
        obstacle = Obstacle::clipboardHeld;
    if (obstacle)
        reportUnpasted(text, transcript, *obstacle, userCopy);
    co_return !obstacle;
}

/// Adapts the text to the selected text or cells that it replaces, if there are any.
QString replacement(const Transcript& transcript, const QString& text, const FormattingContext& context)
{
    const QString& selected = transcript.selection.text;
    if (transcript.selection.kind == Selection::Kind::cells)
        return replacementForCells(selected, text);
    const Application target = transcript.target.value_or(Application());
    const bool isForCode = isForCodeFile(context);
    const QString fitting = selected.isEmpty() || isForCode ? text : DictationSpacing::replacing(text, transcript);
    const QString placed =
        replacementFor(isForCode && indentsPastedCode(target) ? unindented(selected) : selected, fitting, isForCode);
    // When Writer pastes text, it drops the last line break, and then the next paragraph would follow on the same line.
    const bool losesLineBreak = target.bundleIdentifier == u"libreoffice-writer" && placed.endsWith(u'\n');
    return losesLineBreak ? placed + u'\n' : placed;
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

/// In a terminal, other control characters act as keys, and some of them run the line.
QString withoutControlKeys(QString text, bool isCommand)
{
    if (isCommand)
        text.replace(u'\t', u' ');
    text.removeIf([](QChar c) { return c.category() == QChar::Other_Control && !u"\t\n\r"_s.contains(c); });
    // A line break at the end would run the command.
    while (!text.isEmpty() && text.back().isSpace())
        text.chop(1);
    return text;
}

struct Attempt
{
    std::optional<Obstacle> obstacle = Obstacle::placeLeft; ///< nothing if the application has pasted the text
    bool wasDisturbed = false;                              ///< by the keys for the next dictation
    std::chrono::steady_clock::time_point pressed = std::chrono::steady_clock::now();
};

/// Makes the application paste what's on the clipboard, unless the user has moved the cursor or the selection.
Task<Attempt> pressKeys(Transcript transcript, std::stop_token stop)
{
    const Application application = transcript.target.value_or(Application());
    Pasteboard& pasteboard = Pasteboard::shared();
    const Visit visit(transcript);
    if (!co_await visit.begin())
        co_return Attempt();
    // Check this last, because the steps above can take seconds. A new selection would be replaced.
    const bool hasOtherSelection =
        !transcript.selection.isEmpty() && pasteboard.lastTouched(application, false) > transcript.since;
    const bool hasMoved = hasOtherSelection || co_await hasUserMoved(transcript, stop);
    Attempt attempt;
    std::optional<Task<>> end;
    if (!hasMoved && !stop.stop_requested()) {
        const bool wasPasted = co_await pasteboard.pasteInto(application, [&] { end = visit.end(); });
        attempt.obstacle = wasPasted ? std::nullopt : std::optional(Obstacle::notAccepted);
        // The application didn't get the keys, or it got them together with the user's.
        attempt.wasDisturbed = !wasPasted && (!end || Attention::lastDictation() > attempt.pressed);
    }
    co_await (end ? std::move(*end) : visit.end());
    co_return attempt;
}
} // namespace

TextDelivery& TextDelivery::shared()
{
    static auto* const instance = new TextDelivery;
    return *instance;
}

bool TextDelivery::hasReplacedSelection(const Transcript& transcript) const
{
    return transcript.target && transcript.selection.kind != Selection::Kind::cells && // cells stay selected
           m_spacing.lastPasteIn(transcript.target->window) > transcript.since;
}

Task<bool> TextDelivery::pasteResult(Transcript transcript, QString text, Way way, std::stop_token stop)
{
    if (way == Way::clipboard)
        co_return co_await copy(text, transcript, {}, stop);
    // Not earlier: if the user has quit Vim since their request, several lines of text would run as commands.
    const FormattingContext context = createFormattingContext(transcript.target, {});
    const Application target = transcript.target.value_or(Application());
    text = withoutMarkdown(text, transcript, context);
    if (transcript.isForTerminal()) {
        // The text always goes to the cursor, which is on the command line wherever the user has clicked.
        transcript.selection = {};
        const bool isCommand = context.appType.kind == TextFormat::terminal;
        text = withoutControlKeys(isCommand ? m_spacing.followingCommand(text, target) : text, isCommand);
        if (isCommand && !co_await mayPaste(text, transcript.attention, stop))
            co_return false;
    } else {
        if (transcript.selection.isEmpty() && !isCode(context) && !hasConversations(kindOfTarget(target)))
            text = withTypedSalutation(text);
        text = replacement(transcript, text, context);
        std::optional<Obstacle> obstacle = co_await obstacleTo(transcript, stop);
        if (!obstacle && belongsToUnpasted(transcript))
            obstacle = Obstacle::placeLeft;
        if (obstacle)
            co_return co_await copy(text, transcript, obstacle, stop);
    }
    if (stop.stop_requested())
        co_return false;
    const Selection& selection = transcript.selection;
    // What the user has done until now doesn't matter, for example if the selected text still is.
    transcript.since = std::chrono::steady_clock::now();
    transcript.page = Workspace::shared().windowTitle(target);
    const Selection::CellReplacement cells = selection.replaceCells(text);
    if (selection.kind == Selection::Kind::cells && cells.contents.isEmpty())
        co_return co_await copy(text, transcript, Obstacle::cells, stop);
    if (selection.kind == Selection::Kind::tableCells)
        co_return co_await copy(text.trimmed(), transcript, Obstacle::notReplaced, stop);
    if (!selection.isEmpty())
        Q_EMIT replacing(transcript);
    if (way == Way::editorOrKeys && co_await insertInEditor(m_spacing.following(text, transcript, context), target))
        co_return true;
    if (selection.isEmpty())
        co_return co_await paste(text, transcript, context, stop);
    co_return co_await pasteOverSelection(text, transcript, context, cells, stop);
}

Task<bool> TextDelivery::insertInEditor(QString text, Application editor)
{
    const auto before = std::chrono::steady_clock::now();
    if (!m_deliverToEditor || !co_await m_deliverToEditor(text, editor.bundleIdentifier))
        co_return false;
    logLine(u"[Quorin] Voice result routed to the VSCode extension"_s);
    m_spacing.notePaste(text, editor, before);
    co_return true;
}

Task<bool> TextDelivery::pasteOverSelection(QString text, Transcript transcript, FormattingContext context,
                                            Selection::CellReplacement cells, std::stop_token stop)
{
    const Selection& selection = transcript.selection;
    const bool isForCells = selection.kind == Selection::Kind::cells;
    if (!co_await paste(text, transcript, context, stop, cells.contents))
        co_return false;
    const bool isUncertain = Pasteboard::shared().isPasteUncertain();
    if (!isForCells && text != selection.text && co_await isStillSelected(transcript))
        co_return co_await copy(text, transcript, Obstacle::notAccepted, stop);
    RecordingOverlayController& overlay = RecordingOverlayController::shared();
    if (isUncertain)
        overlay.showOutcome(Stage::doubt);
    else if (isForCells)
        overlay.showOutcome(Stage::complete,
                            cells.isComplete ? qtTrId("paste.formulaLost") : qtTrId("paste.numbersKept"));
    else if (selection.kind == Selection::Kind::formatted)
        overlay.showOutcome(Stage::complete, qtTrId("paste.formatLost"));
    co_return !isUncertain;
}

Task<std::optional<QString>> TextDelivery::indented(Transcript transcript, QString text)
{
    const Application editor = transcript.target.value_or(Application());
    const QString selected = transcript.selection.text;
    const bool isWholeLine = MarkdownLine::indentation(selected) > 0 || selected.trimmed().contains(u'\n');
    const bool staysInLine = !selected.isEmpty() && !text.trimmed().contains(u'\n');
    if (indentsPastedCode(editor) || isWholeLine || staysInLine) { // `replacement` has already indented the code
        m_indentation = indentationOf(selected);
        co_return text;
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
    co_return codeInLine(m_indentation, text);
}

Task<bool> TextDelivery::paste(QString text, Transcript transcript, std::optional<FormattingContext> context,
                               std::stop_token stop, Pasteboard::Contents cells, int attemptsLeft)
{
    const Application application = transcript.target.value_or(Application());
    Pasteboard& pasteboard = Pasteboard::shared();
    co_await transcript.attention.waitForPause(stop);
    // If an application is still copying its selection, wait, or it would paste that copy instead of this text.
    auto borrowed = co_await pasteboard.borrow();
    if (stop.stop_requested())
        co_return false;
    Pasteboard::Contents userCopy;
    std::optional<QString> fitting = text;
    if (context) {
        userCopy = co_await SavedClipboard::shared().remember();
        fitting = m_spacing.following(text, transcript, *context);
        if (isForCodeFile(*context))
            fitting = co_await indented(transcript, *fitting);
    }
    QString pasted = fitting.value_or(text);
    const bool isOnClipboard = co_await pasteboard.setContents(
        context ? contentsFor(transcript.selection, pasted, *context, cells) : Pasteboard::ofText(pasted), application);
    Attempt attempt; // unsuccessful until the keys are pressed
    if (isOnClipboard && fitting && pasteboard.canPaste())
        attempt = co_await pressKeys(transcript, stop);
    if (attempt.wasDisturbed && attemptsLeft > 0) {
        if (!userCopy.isEmpty()) // the next dictation needs the clipboard, too
            co_await SavedClipboard::shared().restore(userCopy);
        borrowed.reset();
        co_return co_await paste(text, transcript, context, stop, cells, attemptsLeft - 1);
    }
    if (attempt.obstacle && !stop.stop_requested()) {
        if (const auto all = context ? behindUnpasted(text, transcript) : std::nullopt) {
            pasted = *all;
            co_await pasteboard.setContents(withTables(*context, pasted), application);
        }
        reportUnpasted(pasted, transcript,
                       !isOnClipboard           ? Obstacle::clipboardHeld
                       : !pasteboard.canPaste() ? Obstacle::noKeys
                                                : *attempt.obstacle,
                       userCopy);
        co_return false;
    }
    // If the text replaces a selection, reading the selection again will show whether it has worked.
    const bool isUncertain = !attempt.obstacle && pasteboard.isPasteUncertain();
    if (isUncertain && transcript.selection.isEmpty()) {
        RecordingOverlayController::shared().showOutcome(Stage::doubt);
        co_return false;
    }
    if (!attempt.obstacle)
        m_spacing.notePaste(pasted, application, attempt.pressed);
    if (isOnClipboard && !isUncertain)
        SavedClipboard::shared().restoreAfterPaste(pasted, attempt.pressed, userCopy);
    co_return !attempt.obstacle;
}
