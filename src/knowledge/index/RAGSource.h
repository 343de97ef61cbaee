#pragma once

#include "base/EnumTable.h"

#include <optional>
#include <QDateTime>
#include <QUuid>

enum class RAGSourceStatus { pending, indexing, indexed, error };

/// The names in the index file.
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
    qint64 chunkCount = 0;                ///< as of the last successful indexing
    std::optional<qint64> fileCount = {}; ///< all files that were found; not set by earlier versions
    std::optional<QString> errorMessage = {};
    /// `RAGFileProcessor::fingerprint` when the files were last read; not set by earlier versions
    std::optional<QString> fingerprint = {};
    std::optional<QString> mountPoint = {}; ///< of the drive with the files; not set by earlier versions

    bool operator==(const RAGSource&) const = default;
};
