#pragma once

#include "base/EnumTable.h"

#include <optional>
#include <QDateTime>
#include <QUuid>

enum class RAGSourceStatus { pending, indexing, indexed, error };

/// As the index file spells them.
inline constexpr auto ragSourceStatusNames = enumTable<RAGSourceStatus, QStringView>({
    {RAGSourceStatus::pending, u"pending"},
    {RAGSourceStatus::indexing, u"indexing"},
    {RAGSourceStatus::indexed, u"indexed"},
    {RAGSourceStatus::error, u"error"},
});

/// A file or folder that the user has added to the knowledge base.
struct RAGSource
{
    QUuid id = QUuid::createUuid();
    QString path;
    bool isDirectory = false;
    QDateTime dateAdded = QDateTime::currentDateTimeUtc();
    RAGSourceStatus status = RAGSourceStatus::pending;
    std::optional<QDateTime> lastIndexedDate = {};
    qint64 chunkCount = 0;                ///< of the last pass that succeeded
    std::optional<qint64> fileCount = {}; ///< that the pass found, of whatever kind; earlier versions didn't count them
    std::optional<QString> errorMessage = {};

    bool operator==(const RAGSource&) const = default;
};
