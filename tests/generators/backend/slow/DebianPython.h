#pragma once

#include "base/Files.h"

#include <QTemporaryDir>

/// From now on, `python3` is Debian's, and pip finds everything that a service needs among Debian's packages.
inline void useDebianPython()
{
    static const QTemporaryDir folder;
    if (!QFile::link(QStringLiteral("/usr/bin/python3"), folder.filePath(QStringLiteral("python3"))))
        return;
    // The package psycopg2-binary is Debian's psycopg2 under another name.
    writeFile(folder.filePath(QStringLiteral("psycopg2_binary-2.9.dist-info/METADATA")),
              "Metadata-Version: 2.1\nName: psycopg2-binary\nVersion: 2.9\n");
    qputenv("PATH", folder.path().toUtf8() + ':' + qgetenv("PATH"));
    qputenv("PYTHONPATH", folder.path().toUtf8() + ":/usr/lib/python3/dist-packages");
    qputenv("PIP_NO_INDEX", "1");
    qputenv("PIP_NO_DEPS", "1");
}
