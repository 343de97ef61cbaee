#pragma once

#include "base/Task.h"

#include <QWidget>

class StatusLabel;

/// A feature in the Workflows tab: its name, what keeps it from working, and its controls.
class FeatureBox : public QWidget
{
    Q_OBJECT

public:
    /// Returns a sentence that says why the feature can't work yet, or an empty string if it can.
    using FindObstacle = std::function<Task<QString>()>;

    FeatureBox(const QString& title, FindObstacle findObstacle, const QList<QWidget*>& parts);

    /// Checks again whether something keeps the feature from working.
    Task<> refresh();

private:
    const FindObstacle m_findObstacle;
    StatusLabel* const m_obstacleLabel;
    int m_refreshCount = 0;
};
