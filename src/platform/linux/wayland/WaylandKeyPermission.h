#pragma once

#include "platform/KeyPermission.h"
#include "platform/linux/Session.h"

class WaylandKeyPermission : public KeyPermission
{
    Q_OBJECT

public:
    explicit WaylandKeyPermission(Session session);

    QString obstacle() const override;
    QList<Step> missingSteps() const override;
    QString extensionProblem() const override;
    QString advice(Step step) const override;
    Task<bool> take(Step step) override;

private Q_SLOTS:
    void checkExtension();

private:
    /// Asks for GNOME's version.
    Task<> readVersion();
    /// Finds out whether the extension is installed, turned on, and running.
    Task<> findExtension();

    const Session m_session;
    bool m_isOlderGnome = false;
    bool m_isExtensionOn = false;
    bool m_hasExtensionFailed = false;
};
