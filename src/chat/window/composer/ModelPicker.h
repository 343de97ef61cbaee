#pragma once

#include "ai/models/ModelChoices.h"
#include "ui/controls/HoverButton.h"

/// Shows which model answers, and lets the user choose another one for the whole program.
class ModelPicker : public HoverButton
{
    Q_OBJECT

public:
    explicit ModelPicker(QWidget* parent = nullptr);

    /// Of the model that will answer the next question.
    static QString answeringName();

protected:
    void showEvent(QShowEvent* event) override;

private:
    /// Asks anew which models there are.
    Task<> refresh();
    void fill();
    void showAnswering();

    QList<ModelChoice> m_choices;
};
