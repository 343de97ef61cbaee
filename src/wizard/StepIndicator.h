#pragma once

#include <QWidget>

class Label;
class PageOrder;

/// Shows "Step 2 of 4" and a dot for each page.
class StepIndicator : public QWidget
{
public:
    StepIndicator();

    void showStep(const PageOrder& order);

protected:
    void paintEvent(QPaintEvent* event) override;

private:
    Label* const m_counterLabel;
    int m_currentStep = 0;
    int m_stepCount = 0;
};
