#include "dictation/typed/TextInputController.h"

#include "dictation/PasteManager.h"
#include "dictation/SelectedText.h"
#include "dictation/typed/TextInputWindow.h"
#include "platform/Workspace.h"
#include "storage/UnfinishedTexts.h"
#include "ui/windows/QuestionWindow.h"

#include <QScopeGuard>

TextInputController& TextInputController::shared()
{
    static auto* const instance = new TextInputController;
    return *instance;
}

void TextInputController::showTextInput()
{
    Task<> focusReturned = FloatingPanel::cancelOpenPanel();
    std::exchange(m_currentCommand, {}).request_stop();
    start(takeCommand(std::move(focusReturned), m_currentCommand), "a typed command");
}

Task<> TextInputController::takeCommand(Task<> focusReturned, std::stop_source source)
{
    const std::stop_token stop = source.get_token();
    // Each command has its own window, because those of earlier commands may still be visible.
    const QScopedPointer<TextInputWindow, QScopedPointerDeleteLater> window(new TextInputWindow);
    const auto end = qScopeGuard([this, &window] {
        window->dismiss();
        Q_EMIT commandEnded();
    });
    co_await focusReturned;
    Transcript transcript = Transcript::forTarget();
    transcript.source = Transcript::Source::typed;
    QObject::connect(window.get(), &TextInputWindow::cancelled,
                     [source, panel = window.get(), abandoned = transcript]() mutable {
                         // The next panel brings these words back, but the user may type over them.
                         abandoned.text = panel->typed();
                         if (!abandoned.text.isEmpty())
                             Q_EMIT PasteManager::shared().heard(abandoned);
                         source.request_stop();
                     });
    Q_EMIT PasteManager::shared().targetChosen(transcript.target.value_or(Application()));
    Task<bool> submitted = happened(window.get(), &TextInputWindow::submitted, forever, stop);

    // It takes half a second to find out that nothing is selected. By then, the user would have started to type in the
    // application, so the panel opens before that.
    const auto open = [&] {
        if (!stop.stop_requested() && !window->isVisible())
            window->showWindow(transcript.target, !transcript.selection.isEmpty());
    };
    transcript.selection = co_await captureSelectedText(transcript.target.value_or(Application()), open, stop);
    if (stop.stop_requested())
        co_return;
    open();
    window->showContext(transcript.target, !transcript.selection.isEmpty());
    if (!co_await submitted || stop.stop_requested())
        co_return;

    transcript.text = window->command();
    m_currentCommand = {}; // so that the next command doesn't cancel this one
    // The panel may have opened before a busy application could copy its selection.
    const Application target = transcript.target.value_or(Application());
    if (transcript.selection.isUnread && !Workspace::shared().canActivate(target))
        window->dismiss(); // or the panel would get the keys for copying
    // If text is selected, the panel keeps the keyboard, because whatever the user typed next would replace that text.
    if (transcript.selection.isEmpty())
        co_await window->returnFocus();
    if (transcript.selection.isUnread)
        transcript.selection = co_await captureSelectedText(target, {}, stop);
    UnfinishedTexts::shared().setDraft(UnfinishedTexts::Panel::request, {}); // `PasteManager` keeps the words now
    transcript.attention = {};
    // Otherwise, the panel and the question would cover each other.
    QObject::connect(&TopQuestions::shared(), &TopQuestions::opened, window.get(), &TextInputWindow::dismiss);
    if (!Workspace::shared().canActivate(target)) // the text can only be pasted once the panel is closed
        QObject::connect(&PasteManager::shared(), &PasteManager::formatted, window.get(), &TextInputWindow::dismiss);
    co_await PasteManager::shared().processAndPasteText(std::move(transcript), stop);
}
