#pragma once

#include "ListeningProcess.h"

#include <QDir>

/// As long as this object exists, Go gets its modules from the sources in Debian's packages.
class DebianGo
{
public:
    DebianGo()
    {
        qputenv("GOPROXY", "http://127.0.0.1:" + QByteArray::number(port));
        qputenv("GOSUMDB", "off");
        // Go 1.19 can't tidy a module that needs 1.21. With -trimpath, projects in different folders share compiled
        // packages.
        qputenv("GOFLAGS", "-go=1.19 -trimpath -modcacherw");
        const QByteArray caches =
            QDir::cleanPath(qEnvironmentVariable("QUORIN_NPM_PACKAGES") + QStringLiteral("/../go")).toUtf8();
        qputenv("GOCACHE", caches + "/build");
        qputenv("GOMODCACHE", caches + "/modules");
        m_proxy.start();
    }

private:
    static constexpr int port = 15100;
    ListeningProcess m_proxy{{QStringLiteral("/usr/bin/python3"),
                              {QStringLiteral("tests/generators/backend/slow/go-proxy.py"), QString::number(port)}},
                             port};
};
