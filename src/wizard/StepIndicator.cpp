#include "wizard/StepIndicator.h"

#include "ui/labels/Label.h"
#include "wizard/PageOrder.h"

#include <QHBoxLayout>
#include <QPainter>
#include <QStyle>

StepIndicator::StepIndicator() : m_counter(new Label({}, Theme::Text::caption))
{
    auto* row = new QHBoxLayout(this);
    row->setContentsMargins({});
    row->addWidget(m_counter);
}

void StepIndicator::showStep(const PageOrder& order)
{
    m_index = order.index();
    m_total = order.totalSteps();
    m_counter->setText(qtTrId("codeGen.stepCounter").arg(m_index + 1).arg(m_total));
    update();
}

void StepIndicator::paintEvent(QPaintEvent*)
{
    constexpr int dot = Theme::step * 2;
    QPainter painter(this);
    painter.setRenderHint(QPainter::Antialiasing);
    painter.setPen(Qt::NoPen);
    for (int step = 0; step < m_total; ++step) {
        painter.setBrush(QColor(step <= m_index ? Theme::Color::accent : Theme::Color::controlBorder));
        const QRect place(width() + dot - (m_total - step) * 2 * dot, (height() - dot) / 2, dot, dot);
        painter.drawEllipse(QStyle::visualRect(layoutDirection(), rect(), place));
    }
}
