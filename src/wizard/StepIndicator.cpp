/*
 * Copies the position from a PageOrder, shows it as text in a label, and paints the dots itself.
 * showStep must be called after each move, and there are no dots before the first call.
 */
#include "wizard/StepIndicator.h"

#include "ui/labels/Label.h"
#include "wizard/PageOrder.h"

#include <QHBoxLayout>
#include <QPainter>
#include <QStyle>

StepIndicator::StepIndicator() : m_counterLabel(new Label({}, Theme::Text::caption))
{
    auto* row = new QHBoxLayout(this);
    row->addWidget(m_counterLabel);
}

void StepIndicator::showStep(const PageOrder& order)
{
    m_currentStep = order.index();
    m_stepCount = order.totalSteps();
    m_counterLabel->setText(qtTrId("codeGen.stepCounter").arg(m_currentStep + 1).arg(m_stepCount));
    update();
}

void StepIndicator::paintEvent(QPaintEvent*)
{
    constexpr int dotSize = Theme::step * 2;
    QPainter painter(this);
    painter.setRenderHint(QPainter::Antialiasing);
    painter.setPen(Qt::NoPen);
    for (int step = 0; step < m_stepCount; ++step) {
        painter.setBrush(QColor(step <= m_currentStep ? Theme::Color::accent : Theme::Color::controlBorder));
        // Places the dots from the trailing edge, with gaps as wide as a dot. With four steps, the
        // last dot starts at width() - dotSize and the first at width() - 7 * dotSize. visualRect
        // mirrors them for right-to-left layouts.
        const QRect dotRect(width() + dotSize - (m_stepCount - step) * 2 * dotSize, (height() - dotSize) / 2, dotSize,
                            dotSize);
        painter.drawEllipse(QStyle::visualRect(layoutDirection(), rect(), dotRect));
    }
}
