#pragma once

#include "base/Files.h"

#include <QTemporaryDir>

/// A project's folder that is gone after the test.
struct Project : QTemporaryDir
{
    Project(std::initializer_list<std::pair<const char*, QByteArray>> files = {})
    {
        for (const auto& [name, content] : files)
            writeFile(filePath(QString::fromUtf8(name)), content);
    }

    QStringList entries() const
    {
        return QDir(path()).entryList(QDir::AllEntries | QDir::Hidden | QDir::NoDotAndDotDot);
    }
};
