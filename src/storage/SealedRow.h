#pragma once

#include "storage/SealedFile.h"
#include "storage/StoreCrypto.h"

#include <QJsonObject>

/// A record as a row: its id and dates stand open in the table, the rest is sealed.
struct SealedRow
{
    QUuid id;
    QList<QDateTime> dates; // in the order of the table's date columns
    QJsonObject content;
};

/// By the first date.
bool isNewer(const SealedRow& row, const SealedRow& other);

/// Nothing without a key.
std::optional<SealedBox> seal(StoreCrypto& crypto, const SealedRow& row);

struct OpenedRows
{
    QList<SealedRow> rows;     ///< newest first
    QList<SealedBox> unopened; ///< that need another key
    QStringList damaged;       ///< the ids of those that open, and hold no content
};

/// What takes a few milliseconds is there at once; more is opened on a worker.
Task<OpenedRows> openAll(StoreCrypto crypto, QList<SealedBox> boxes);
