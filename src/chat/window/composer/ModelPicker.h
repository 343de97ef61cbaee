#pragma once

#include "ai/models/ModelChoices.h"
#include "ui/controls/HoverButton.h"

/// Shows which model answers, and lets the user choose a different one. The choice applies to all of Quorin.
class ModelPicker : public HoverButton
{
    Q_OBJECT

public:
    ModelPicker();

    /// The name of the model that will answer the next question.
    static QString nextModelName();

protected:
    void showEvent(QShowEvent* event) override;

private:
    /// Updates the list of available models.
    Task<> refresh();
    void fill();
    void showAnswering();

    QList<ModelChoice> m_choices;
};
