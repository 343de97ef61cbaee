#include "storage/SealedRow.h"

#include "base/text/UuidText.h"

#include <algorithm>
#include <numeric>
#include <QJsonDocument>

namespace {
OpenedRows openEach(StoreCrypto crypto, const QList<SealedBox>& boxes)
{
    OpenedRows opened;
    for (const SealedBox& box : boxes) {
        const QUuid id = QUuid::fromString(box.id);
        const std::optional<QByteArray> data = crypto.decrypt(box.data);
        const QJsonDocument content = QJsonDocument::fromJson(data.value_or(QByteArray()));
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
} // namespace

bool isNewer(const SealedRow& row, const SealedRow& other)
{
    return row.dates.first() > other.dates.first();
}

std::optional<SealedBox> seal(StoreCrypto& crypto, const SealedRow& row)
{
    const auto data = crypto.encrypt(QJsonDocument(row.content).toJson(QJsonDocument::Compact));
    return data ? std::optional(SealedBox{uuidText(row.id), row.dates, *data}) : std::nullopt;
}

Task<OpenedRows> openAll(StoreCrypto crypto, QList<SealedBox> boxes)
{
    const auto open = [crypto, boxes] { return openEach(crypto, boxes); };
    const qsizetype size = std::accumulate(boxes.cbegin(), boxes.cend(), qsizetype(0),
                                           [](qsizetype sum, const auto& box) { return sum + box.data.size(); });
    co_return size < 512 * 1024 ? open() : co_await onWorker(open);
}
