#pragma once

#include "ai/models/ModelChoices.h"
#include "wizard/pages/WizardStepView.h"

#include <functional>

class LLMPickerView;
class PasteableTextView;

/// A plan made by a model, with a field for the user's feedback and a picker for the model that makes the next plan.
/// Only the latest request counts. If it fails, the plan doesn't change.
class PlanView : public WizardStepView
{
    Q_OBJECT

public:
    ~PlanView() override { m_request.request_stop(); }

    /// Returns the feedback field if there's no plan yet, or while a new one is being made.
    QWidget* missingInput() const override;
    bool validatesLive() const override { return true; }

    /// Asks for a new plan that follows the feedback.
    void regenerate() { askForPlan(qtTrId(m_texts.regenerating)); }
    /// The text ID for the button that calls `regenerate`.
    const char* regenerateTitle() const { return m_texts.regenerate; }

protected:
    /// The IDs of the texts that depend on the kind of plan.
    struct Texts
    {
        const char* regenerate;
        const char* regenerating;
        const char* failure;
    };
    /// Shows the new plan. Null if there isn't one.
    using Update = std::function<void()>;

    PlanView(const QString& title, const QString& subtitle, const Texts& texts);

    /// Adds the widget that shows the plan, and the feedback field below it. Call it once.
    void addPlan(QWidget* plan);
    LLMPickerView& llmPicker() const { return *m_picker; }
    /// Asks for a plan, and cancels any earlier request.
    void askForPlan(const QString& status);
    /// Cancels the current request, and clears the message about the last one.
    void cancelRequest();

    virtual bool hasPlan() const = 0;

private:
    /// Asks the model for a plan. The view may be deleted in the meantime, so don't use it after a `co_await`. The
    /// returned function may use it. Can throw an Error.
    virtual Task<Update> makePlan(QString feedback, ModelChoice model, std::stop_token stop) = 0;

    Task<> waitForPlan(std::stop_token stop);
    void showStatus(const QString& text, bool isWaiting);

    const Texts m_texts;
    QWidget* const m_spinner;
    Label* const m_statusLabel;
    PasteableTextView* const m_feedback;
    LLMPickerView* const m_picker;
    QWidget* m_planView = nullptr;
    std::stop_source m_request;
    bool m_isWaiting = false;
};
