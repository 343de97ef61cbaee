/*
 * Converts rows between plain JSON and the encrypted boxes that a file stores. ID and dates pass
 * through as they are, so only the content depends on the key.
 */
#include "storage/SealedRow.h"

#include "base/text/UuidText.h"

#include <algorithm>
#include <QJsonDocument>

bool isNewer(const SealedRow& row, const SealedRow& other)
{
    return row.dates.first() > other.dates.first();
}

std::optional<SealedBox> seal(StoreCrypto& crypto, const SealedRow& row)
{
    const auto data = crypto.encrypt(QJsonDocument(row.content).toJson(QJsonDocument::Compact));
    return data ? std::optional(SealedBox{uuidText(row.id), row.dates, *data}) : std::nullopt;
}

OpenedRows openAll(StoreCrypto& crypto, const QList<SealedBox>& boxes)
{
    OpenedRows opened;
    for (const SealedBox& box : boxes) {
        const QUuid id = QUuid::fromString(box.id);
        const std::optional<QByteArray> data = crypto.decrypt(box.data);
        const QJsonDocument content = QJsonDocument::fromJson(data.value_or(QByteArray()));
        // Checked first, because data that can't be decrypted also gives an empty document here,
        // and the row would count as damaged.
        if (!data)
            opened.unopened.append(box);
        else if (id.isNull() || !content.isObject())
            opened.damaged.append(box.id);
        else
            opened.rows.append({id, box.dates, content.object()});
    }
    std::ranges::sort(opened.rows, isNewer);
    return opened;
}
