#include "dictation/typed/TextInputController.h"

#include "dictation/overlay/RecordingOverlayController.h"
#include "dictation/PasteManager.h"
#include "dictation/SelectedText.h"
#include "dictation/typed/TextInputWindow.h"
#include "ui/windows/QuestionWindow.h"

#include <QScopeGuard>

TextInputController& TextInputController::shared()
{
    static auto* const instance = new TextInputController;
    return *instance;
}

TextInputWindow& TextInputController::window()
{
    if (!m_window) {
        m_window = new TextInputWindow;
        QObject::connect(m_window, &TextInputWindow::cancelled, [this] { m_current.request_stop(); });
    }
    return *m_window;
}

void TextInputController::showTextInput()
{
    Task<> keyboardIsBack = FloatingPanel::cancelShown();
    std::exchange(m_current, {}).request_stop();
    start(takeCommand(std::move(keyboardIsBack), m_current), "a typed command");
}

Task<> TextInputController::takeCommand(Task<> keyboardIsBack, std::stop_source source)
{
    const std::stop_token stop = source.get_token();
    const auto end = qScopeGuard([this, source] {
        // After a stop the panel may belong to the next command.
        if (!source.stop_requested()) {
            m_submitted.reset();
            window().dismiss();
            RecordingOverlayController::shared().endRefusal();
        }
        Q_EMIT commandEnded();
    });
    co_await keyboardIsBack;
    Transcript transcript = Transcript::forTarget();
    transcript.source = Transcript::Source::typed;
    Q_EMIT PasteManager::shared().targetChosen(transcript.target.value_or(Application()));
    Task<bool> submitted = happened(&window(), &TextInputWindow::submitted, forever, stop);

    // That nothing is selected shows only after half a second, in which the user would type into the application.
    const auto open = [&] {
        if (!stop.stop_requested() && !window().isVisible())
            window().showWindow(transcript.target, !transcript.selection.isEmpty());
    };
    transcript.selection = co_await captureSelectedText(transcript.target.value_or(Application()), open, stop);
    if (stop.stop_requested())
        co_return;
    open();
    window().showContext(transcript.target, !transcript.selection.isEmpty());
    if (!co_await submitted || stop.stop_requested())
        co_return;

    transcript.text = window().command();
    transcript.asked = {};
    m_submitted = source;
    QObject working; // a question would lie on top of the panel
    QObject::connect(&TopQuestions::shared(), &TopQuestions::opened, &working, [this] { window().dismiss(); });
    co_await PasteManager::shared().processAndPasteText(std::move(transcript), stop);
}
