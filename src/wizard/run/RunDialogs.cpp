/*
 * Puts a run's questions on top of its window and passes the answers back to the run. Each method
 * first calls openWindow(), which returns null once the view is gone or the run is stopped, and
 * the method then ends without showing anything. The stop token also goes to the alert itself, so
 * a stop reaches a question that is already open.
 */
#include "wizard/run/RunDialogs.h"

#include "ui/windows/WindowController.h"
#include "wizard/LLMPickerView.h"
#include "wizard/run/GenerationLogView.h"
#include "wizard/run/GenerationProgressView.h"

RunDialogs::RunDialogs(GenerationProgressView& view, std::stop_token stop) : m_view(&view), m_stop(std::move(stop)) {}

QWidget* RunDialogs::openWindow() const
{
    // The view can be deleted between two questions, so this is checked for each one.
    if (!m_view || m_stop.stop_requested())
        return nullptr;
    QWidget* window = m_view->window();
    // Show the window now: if it were opened later, it could cover the question that blocks it.
    if (!window->isVisible() || window->isMinimized())
        showWithoutActivating(*window);
    return window;
}

Task<RunDialogs::Answer> RunDialogs::askWithLog(RunQuestion question) const
{
    QWidget* window = openWindow();
    if (!window)
        co_return Answer::none;
    // The alert shows the log as it is now. Lines that arrive while it's open appear only in the
    // run's window.
    question.alert.details = m_view->log().createLogAccessoryView();
    // If the user is working in another window, the alert shouldn't take the keyboard away from
    // it.
    question.alert.avoidsFocus = !window->isActiveWindow();
    const auto answer = co_await askToChoose<Answer>(
        question.alert, {{Answer::otherModel, question.otherModel}, {Answer::proceed, question.proceed}}, window,
        m_stop);
    // An alert that ends without a choice counts as none, and the caller decides what that means.
    co_return answer.value_or(Answer::none);
}

Task<std::optional<ModelChoice>> RunDialogs::showModelPicker(ModelChoice currentModel) const
{
    QWidget* window = openWindow();
    if (!window)
        co_return std::nullopt;
    // The picker may be deleted with its alert before the answer arrives.
    const auto pickedModel = std::make_shared<ModelChoice>(currentModel);
    auto* picker = new LLMPickerView(currentModel);
    // Using the picker's pointer here is fine, because the connections end when the picker is
    // deleted. Until the first signal, the stored pick is the current model, so confirming without
    // a change returns that one.
    const auto storePick = [pickedModel, picker] { *pickedModel = picker->selected(); };
    QObject::connect(picker, &LLMPickerView::selectionChanged, storePick);
    QObject::connect(picker, &LLMPickerView::stateChanged, storePick);
    if (!co_await ask({.title = qtTrId("codeGen.selectModelTitle"),
                       .message = qtTrId("codeGen.selectModelMessage"),
                       .choices = {qtTrId("codeGen.selectModelUse")},
                       .details = picker},
                      window, m_stop))
        co_return std::nullopt;
    // Reached only after the user has confirmed, so a canceled picker leaves the app's choice
    // alone.
    ModelChoices::choose(*pickedModel);
    co_return *pickedModel;
}

Task<> RunDialogs::reportFailure(QString message) const
{
    // The last argument is true while another window is active, the same condition that
    // askWithLog() uses for avoidsFocus.
    if (QWidget* window = openWindow())
        co_await warn(qtTrId("codeGen.selectModelFailed"), message, window, m_stop, !window->isActiveWindow());
}
