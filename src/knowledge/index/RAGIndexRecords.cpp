#include "knowledge/index/RAGIndexRecords.h"

#include "base/Json.h"
#include "knowledge/RAGError.h"

#include <algorithm>
#include <QJsonArray>

namespace {

void require(bool condition)
{
    if (!condition)
        throw RAGError(RAGError::Kind::indexCorrupted);
}

QString text(const QJsonValue& value)
{
    require(value.isString());
    return value.toString();
}

qint64 integer(const QJsonValue& value)
{
    require(Json::isInteger(value));
    return value.toInteger();
}

bool truth(const QJsonValue& value)
{
    require(value.isBool());
    return value.toBool();
}

QUuid identifier(const QJsonValue& value)
{
    const QUuid id = QUuid::fromString(text(value));
    require(!id.isNull());
    return id;
}

QDateTime date(const QJsonValue& value)
{
    const QDateTime date = QDateTime::fromString(text(value), Qt::ISODate);
    require(date.isValid());
    return date;
}

RAGSourceStatus status(const QJsonValue& value)
{
    const auto found = std::ranges::find(ragSourceStatusNames, QStringView(text(value)));
    require(found != std::end(ragSourceStatusNames));
    return RAGSourceStatus(found - std::begin(ragSourceStatusNames));
}

template <typename T> std::optional<T> ifPresent(T (*read)(const QJsonValue&), const QJsonValue& value)
{
    return value.isUndefined() || value.isNull() ? std::nullopt : std::optional(read(value));
}

RAGSource source(const QJsonValue& object)
{
    return {.id = identifier(object[u"id"]),
            .path = text(object[u"path"]),
            .isDirectory = truth(object[u"isDirectory"]),
            .dateAdded = date(object[u"dateAdded"]),
            .status = status(object[u"status"]),
            .lastIndexedDate = ifPresent(date, object[u"lastIndexedDate"]),
            .chunkCount = integer(object[u"chunkCount"]),
            .errorMessage = ifPresent(text, object[u"errorMessage"])};
}

RAGConfiguration configuration(const QJsonValue& object)
{
    require(object[u"sources"].isArray());
    QList<RAGSource> sources;
    for (const QJsonValue& entry : object[u"sources"].toArray())
        sources.append(source(entry));
    return {.sources = sources,
            .isEnabled = truth(object[u"isEnabled"]),
            .privacyMode = truth(object[u"privacyMode"]),
            .lastIndexedDate = ifPresent(date, object[u"lastIndexedDate"])};
}

void requireEmptyList(const QJsonValue& value)
{
    require(value.isArray() && value.toArray().isEmpty());
}

} // namespace

RAGChunk RAGIndexRecords::chunk(const QJsonObject& object, Embedding embedding)
{
    requireEmptyList(object[u"embedding"]);
    return {.id = identifier(object[u"id"]),
            .sourceId = identifier(object[u"sourceId"]),
            .sourcePath = text(object[u"sourcePath"]),
            .content = text(object[u"content"]),
            .embedding = std::move(embedding),
            .startOffset = integer(object[u"startOffset"]),
            .endOffset = integer(object[u"endOffset"]),
            .fileName = text(object[u"fileName"])};
}

RAGIndex RAGIndexRecords::index(const QJsonObject& object, QList<ChunkBlock> blocks)
{
    requireEmptyList(object[u"chunks"]);
    return {.version = integer(object[u"version"]),
            .lastModified = date(object[u"lastModified"]),
            .configuration = configuration(object[u"configuration"]),
            .blocks = std::move(blocks),
            .embeddingDimension = ifPresent(integer, object[u"embeddingDimension"]),
            .embeddingModel = ifPresent(text, object[u"embeddingModel"])};
}
