/*
 * Stacks a feature's title, a warning and its controls, and updates the warning with an
 * asynchronous check.
 */
#include "workflows/manager/FeatureBox.h"

#include "ui/labels/StatusLabel.h"
#include "ui/settings/DynamicSectionHeader.h"

#include <QPointer>
#include <QVBoxLayout>

FeatureBox::FeatureBox(const QString& title, FindObstacle findObstacle, const QList<QWidget*>& parts)
    : m_findObstacle(std::move(findObstacle)), m_obstacleLabel(new StatusLabel)
{
    auto* column = new QVBoxLayout(this);
    column->addWidget(new DynamicSectionHeader(title));
    column->addWidget(m_obstacleLabel);
    for (QWidget* part : parts)
        column->addWidget(part);
    // There's nothing to warn about until `refresh` finds an obstacle.
    m_obstacleLabel->hide();
}

Task<> FeatureBox::refresh()
{
    const QPointer<FeatureBox> self(this);
    const int number = ++m_refreshCount;
    const QString obstacle = co_await m_findObstacle();
    // Checks can overlap. If the first ends after the second has started, 1 no longer equals 2,
    // and its outdated answer is dropped.
    if (!self || number != m_refreshCount)
        co_return;
    m_obstacleLabel->setStatus(obstacle, StatusLabel::Status::warning);
    m_obstacleLabel->setVisible(!obstacle.isEmpty());
}
