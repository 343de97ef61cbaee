#pragma once

#include "platform/linux/wayland/Portal.h"

#include <optional>

/// Receives the desktop's answer after the user has decided.
class PortalRequest : public QObject
{
    Q_OBJECT

public:
    PortalRequest(QDBusConnection bus, const QString& path);

    const std::optional<Portal::Answer>& answer() const { return m_answer; }

Q_SIGNALS:
    void answered();

private Q_SLOTS:
    void receive(uint code, const QVariantMap& results);

private:
    std::optional<Portal::Answer> m_answer;
};
