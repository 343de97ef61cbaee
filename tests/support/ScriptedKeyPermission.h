#pragma once

#include "platform/KeyPermission.h"

/// A desktop that needs permissions, and whose user grants either all of them or none.
class ScriptedKeyPermission : public KeyPermission
{
public:
    QList<Step> remainingSteps;
    QList<Step> takenSteps;
    bool doesUserRefuse = false;

    QList<Step> missingSteps() const override { return remainingSteps; }
    QString advice(Step step) const override { return QStringLiteral("step %1").arg(int(step)); }
    Task<bool> take(Step step) override
    {
        takenSteps << step;
        if (!doesUserRefuse)
            remainingSteps.removeAll(step);
        Q_EMIT changed();
        co_return !doesUserRefuse;
    }
};
