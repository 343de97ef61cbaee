#pragma once

#include "storage/SealedFile.h"
#include "storage/StoreCrypto.h"

#include <QJsonObject>

/// A record as a table row. Its ID and dates aren't encrypted, but everything else is.
struct SealedRow
{
    QUuid id;
    QList<QDateTime> dates; // in the order of the table's date columns
    QJsonObject content;
};

/// Compares the first date of each row.
bool isNewer(const SealedRow& row, const SealedRow& other);

/// Returns nothing if there's no key.
std::optional<SealedBox> seal(StoreCrypto& crypto, const SealedRow& row);

struct OpenedRows
{
    QList<SealedRow> rows;     ///< newest first
    QList<SealedBox> unopened; ///< the rows that need a different key
    QStringList damaged;       ///< the IDs of rows that can be decrypted, but don't contain valid data
};

OpenedRows openAll(StoreCrypto& crypto, const QList<SealedBox>& boxes);
