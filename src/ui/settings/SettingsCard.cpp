/*
 * Stacks rows without spacing, and paints a thin line at the top of each visible row except the
 * first.
 */
#include "ui/settings/SettingsCard.h"

#include <QPainter>
#include <QVBoxLayout>

SettingsCard::SettingsCard()
    : DynamicBackgroundView(Theme::Color::card, Theme::cardRadius), m_rows(new QVBoxLayout(this))
{
    m_rows->setSpacing(0);
}

void SettingsCard::addRow(QWidget* row)
{
    m_rows->addWidget(row);
}

void SettingsCard::paintEvent(QPaintEvent* event)
{
    DynamicBackgroundView::paintEvent(event);
    QPainter painter(this);
    bool isFirst = true;
    for (int i = 0; i < m_rows->count(); ++i) {
        const QWidget* row = m_rows->itemAt(i)->widget();
        // Skipped before isFirst changes, so if the first row is hidden, the next one gets no line
        // above it.
        if (row->isHidden())
            continue;
        if (!isFirst)
            painter.fillRect(Theme::step * 4, row->y(), width() - Theme::step * 8, 1, QColor(Theme::Color::hairline));
        isFirst = false;
    }
}
