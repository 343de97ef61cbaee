#pragma once

#include "platform/KeyPermission.h"
#include "platform/linux/Session.h"

class WaylandKeyPermission : public KeyPermission
{
    Q_OBJECT

public:
    explicit WaylandKeyPermission(Session session);

    QList<Step> missing() const override;
    Task<bool> take(Step step) override;
    Obstacle obstacle() const override;

private:
    /// GNOME's portals tell their age.
    Task<> learnAge();

    const Session m_session;
    bool m_isOldGnome = false;
};
