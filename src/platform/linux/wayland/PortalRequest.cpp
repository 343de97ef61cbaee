#include "platform/linux/wayland/PortalRequest.h"

using namespace Qt::StringLiterals;

PortalRequest::PortalRequest(QDBusConnection bus, const QString& path)
{
    // Connect before the call, because the answer may arrive before the call returns.
    bus.connect(u"org.freedesktop.portal.Desktop"_s, path, u"org.freedesktop.portal.Request"_s, u"Response"_s, this,
                SLOT(receive(uint, QVariantMap)));
}

void PortalRequest::receive(uint code, const QVariantMap& results)
{
    m_answer = {.isGranted = code == 0, .isRefused = code == 1, .results = results};
    Q_EMIT answered();
}
