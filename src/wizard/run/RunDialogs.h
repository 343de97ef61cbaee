#pragma once

#include "ai/models/ModelChoices.h"
#include "wizard/run/RunQuestions.h"

#include <QPointer>

class GenerationProgressView;

/// Puts questions over the window of a run, which comes forward for them when it is closed. Once the window is gone or
/// the stop is set, they show nothing and answer nothing.
class RunDialogs
{
public:
    enum class Answer { otherModel, goOn, none };

    RunDialogs(GenerationProgressView& view, std::stop_token stop);

    /// With the log below the question.
    Task<Answer> askWithLog(RunQuestion question) const;
    /// The model that the user takes becomes the choice of the whole program; a cancel changes nothing.
    Task<std::optional<ModelChoice>> showModelPicker(ModelChoice current) const;
    Task<> tellOfFailure(QString message) const;

private:
    /// Null when nothing may be asked any more.
    QWidget* shownWindow() const;

    const QPointer<GenerationProgressView> m_view;
    const std::stop_token m_stop;
};
