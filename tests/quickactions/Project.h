#pragma once

#include "base/Files.h"

#include <QTemporaryDir>

/// A project folder that is deleted after the test.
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
