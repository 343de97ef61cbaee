#pragma once

#include "base/Task.h"

#include <QWidget>

class StatusLabel;

/// One feature of the Workflows tab: its name, what keeps it from working, and its controls.
class FeatureBox : public QWidget
{
    Q_OBJECT

public:
    /// Tells in a sentence why the feature can't work yet; empty when it can.
    using FindObstacle = std::function<Task<QString>()>;

    FeatureBox(const QString& title, FindObstacle findObstacle, const QList<QWidget*>& parts);

    /// Asks anew what the obstacle is.
    Task<> refresh();

private:
    const FindObstacle m_findObstacle;
    StatusLabel* const m_obstacle;
    int m_refreshCount = 0;
};
