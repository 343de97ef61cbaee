#pragma once

#include "platform/KeyPermission.h"

/// A desktop that needs permissions, and whose user grants either all of them or none.
class ScriptedKeyPermission : public KeyPermission
{
public:
    QList<Step> open;
    QList<Step> taken;
    bool isRefused = false;

    QList<Step> missing() const override { return open; }
    QString advice(Step step) const override { return QStringLiteral("step %1").arg(int(step)); }
    Task<bool> take(Step step) override
    {
        taken << step;
        if (!isRefused)
            open.removeAll(step);
        Q_EMIT changed();
        co_return !isRefused;
    }
};
