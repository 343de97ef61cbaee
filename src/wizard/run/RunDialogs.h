#pragma once

#include "ai/models/ModelChoices.h"
#include "wizard/run/RunQuestions.h"

#include <QPointer>

class GenerationProgressView;

/// Asks questions about a run on top of its window, which opens again if it was closed. Once the window is deleted or a
/// stop is requested, nothing is shown, and there's no answer.
class RunDialogs
{
public:
    enum class Answer { otherModel, proceed, none };

    RunDialogs(GenerationProgressView& view, std::stop_token stop);

    /// Shows the log below the question.
    Task<Answer> askWithLog(RunQuestion question) const;
    /// Lets the user pick a model, which all of Quorin uses from then on. Canceling changes nothing.
    Task<std::optional<ModelChoice>> showModelPicker(ModelChoice currentModel) const;
    Task<> reportFailure(QString message) const;

private:
    /// Returns the run's window, which opens again if it was closed. Null if no more questions may be asked.
    QWidget* openWindow() const;

    const QPointer<GenerationProgressView> m_view;
    const std::stop_token m_stop;
};
