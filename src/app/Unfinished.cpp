/*
 * Carries typed text and unfinished actions from one run to the next through the UnfinishedTexts
 * store. Before quitting, mayQuit() collects the text with saveUnsentTexts() and repeats its
 * question until the text is saved or the user decides. At the next start, tell() waits until the
 * store is loaded, gives the wizard its draft back, and reports the rest. Records are forgotten
 * only after the user has closed the alert, or when the clipboard history is there to hold them.
 */
#include "app/Unfinished.h"

#include "actions/ActionCoordinator.h"
#include "chat/window/composer/ChatInputView.h"
#include "clipboard/ClipboardMonitor.h"
#include "config/Settings.h"
#include "storage/UnfinishedTexts.h"
#include "ui/controls/SearchField.h"
#include "ui/windows/Alert.h"
#include "wizard/CodeGenerationController.h"

#include <QApplication>
#include <QLineEdit>

using namespace Qt::StringLiterals;

namespace {
using Kind = UnfinishedText::Kind;

/// Adds what the user has typed in open windows. Leaves out single words. The chat keeps its own draft.
QStringList withOpenTexts(QStringList texts)
{
    for (const QWidget* widget : QApplication::allWidgets()) {
        const auto* const field = qobject_cast<const QLineEdit*>(widget);
        const auto* const view = qobject_cast<const PasteableTextView*>(widget);
        if (qobject_cast<const ChatInputView*>(widget) || qobject_cast<const SearchField*>(widget))
            continue;
        // Text that code has put into a field doesn't count as modified, so only the user's edits
        // are collected. The echo mode keeps passwords out of the store.
        if (field && field->isVisible() && field->isModified() && field->echoMode() == QLineEdit::Normal)
            texts << field->text();
        else if (view && view->isVisible() && view->document()->isModified() && !view->isReadOnly())
            texts << view->toPlainText();
    }
    // Trimming comes first, so " word " is dropped like "word", and so is an empty field. "two
    // words" stays.
    texts.removeIf([](const QString& text) { return !text.trimmed().contains(u' '); });
    texts.removeDuplicates();
    return texts;
}

QString listOf(const QList<UnfinishedText>& texts)
{
    QStringList lines;
    for (const UnfinishedText& text : texts) {
        lines << text.text;
        for (const ChatAttachment& file : text.files)
            lines << file.name;
    }
    lines.removeDuplicates();
    return lines.join(u"\n\n"_s);
}

/// Whether everything has been written to the disk.
bool isSaved(UnfinishedTexts& texts)
{
    using enum StoreState;
    // Flush first, so that the state reflects the latest changes. Without records there's nothing
    // to lose, so even a locked store doesn't hold up quitting.
    texts.flush();
    const StoreState state = texts.state();
    return texts.records().isEmpty() ||
           !(state == locked || state == keyDamaged || state == keyNotSaved || state == notSaving);
}

/// Tells the user about these texts, and forgets them when the user has read the alert.
Task<> showAndForget(QList<UnfinishedText> texts, QString title, QString message)
{
    if (!texts.isEmpty())
        co_await warn(title, message.arg(listOf(texts)), nullptr, {}, true);
    // Comes after the alert, so if Quorin ends while it's open, the records are still in the
    // store.
    for (const UnfinishedText& text : std::as_const(texts))
        UnfinishedTexts::shared().forget(text.id);
}
} // namespace

void Unfinished::saveUnsentTexts()
{
    const QStringList projects = CodeGenerationController::shared().unfinishedDescriptions();
    // The first description becomes the wizard's draft, and the others are stored as unsent texts:
    // A, B and C give the draft A and the texts B and C. Without any, value(0) is an empty string.
    const QString project = projects.value(0);
    QStringList texts = withOpenTexts(projects.mid(1));
    // The draft may also be in an open field, and would then be stored twice.
    texts.removeAll(project);
    UnfinishedTexts::shared().setDraft(UnfinishedTexts::Panel::wizard, project);
    UnfinishedTexts::shared().replace(Kind::unsent, texts);
}

Task<bool> Unfinished::mayQuit()
{
    static std::stop_source lastQuestion; // closes an earlier question, if the user clicks Quit again
    // Puts a fresh source in place and stops the old one. The token must be taken after this, or
    // this call would stop its own question.
    std::exchange(lastQuestion, {}).request_stop();
    const std::stop_token stop = lastQuestion.get_token();
    UnfinishedTexts& texts = UnfinishedTexts::shared();
    saveUnsentTexts();
    while (!isSaved(texts)) {
        enum class Next { save, quit };
        const auto next = co_await askToChoose<Next>(
            {.title = qtTrId("quit.unsaved.title"),
             .message = qtTrId("quit.unsaved.message").arg(listOf(texts.records()))},
            {{Next::save, qtTrId("common.tryAgain")}, {Next::quit, qtTrId("quit.anyway")}}, nullptr, stop);
        // Only an explicit "quit anyway" returns true. A question that closes without a choice
        // means that Quorin keeps running.
        if (next != Next::save)
            co_return next == Next::quit;
        co_await KeychainManager::shared().unlock();
        co_await happened(&texts, &SealedTable::stateChanged, 1s, stop);
    }
    co_return true;
}

void Unfinished::saveActions(const QStringList& questions)
{
    UnfinishedTexts::shared().replace(Kind::action, questions + ActionCoordinator::shared().unfinishedActions());
}

Task<> Unfinished::tell()
{
    UnfinishedTexts& texts = UnfinishedTexts::shared();
    while (!texts.isLoaded())
        co_await happened(&texts, &SealedTable::changed, forever);
    CodeGenerationController::shared().resume(texts.draft(UnfinishedTexts::Panel::wizard));
    QList<UnfinishedText> requests;
    QList<UnfinishedText> unsent;
    // Prepending reverses the store's order: a, b, c becomes c, b, a.
    for (const UnfinishedText& text : texts.leftOver()) {
        if (text.kind == Kind::unsent)
            ClipboardMonitor::shared().recordDictation(text.text, {});
        (text.kind == Kind::unsent ? unsent : requests).prepend(text);
    }
    co_await showAndForget(requests, qtTrId("error.unfinishedActions.title"),
                           qtTrId("error.unfinishedActions.message"));
    if (Settings::shared().clipboardHistoryEnabled()) // the user can find the text there
        std::ranges::for_each(unsent, [&](const UnfinishedText& text) { texts.forget(text.id); });
    else
        co_await showAndForget(unsent, qtTrId("error.unsentText.title"), qtTrId("error.unsentText.message"));
}
