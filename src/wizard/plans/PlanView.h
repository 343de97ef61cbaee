#pragma once

#include "ai/models/ModelChoices.h"
#include "wizard/pages/WizardStepView.h"

#include <functional>

class LLMPickerView;
class PasteableTextView;

/// A plan that a model has made, with the user's feedback on it and the model that makes the next one. Only the latest
/// request counts, and one that brings nothing changes nothing.
class PlanView : public WizardStepView
{
    Q_OBJECT

public:
    ~PlanView() override { m_waiting.request_stop(); }

    /// The feedback field while there is no plan, or while another is on its way.
    QWidget* missingInput() const override;
    bool validatesLive() const override { return true; }

    /// Asks for another plan, with the feedback.
    void regenerate() { askForPlan(qtTrId(m_texts.regenerating)); }
    /// The text id for a button that does so.
    const char* regenerateTitle() const { return m_texts.regenerate; }

protected:
    /// Text ids.
    struct Texts
    {
        const char* regenerate;
        const char* regenerating;
        const char* unable;
    };
    /// Shows a new plan; empty when none has come.
    using Update = std::function<void()>;

    PlanView(const QString& title, const QString& subtitle, const Texts& texts);

    /// Once, before the feedback field.
    void addPlan(QWidget* plan);
    LLMPickerView& llmPicker() const { return *m_picker; }
    /// In place of any request that is under way.
    void askForPlan(const QString& status);
    /// Drops the request that is under way, and the words on the last one.
    void stopWaiting();

    virtual bool hasPlan() const = 0;

private:
    /// Must not touch this object after a wait: the update does that, if it is still wanted. May throw an Error.
    virtual Task<Update> plan(QString feedback, ModelChoice model, std::stop_token stop) = 0;

    Task<> awaitPlan(std::stop_token stop);
    void showStatus(const QString& text, bool isWaiting);

    const Texts m_texts;
    QWidget* const m_spinner;
    Label* const m_status;
    PasteableTextView* const m_feedback;
    LLMPickerView* const m_picker;
    QWidget* m_plan = nullptr;
    std::stop_source m_waiting;
    bool m_isWaiting = false;
};
