/*
 * Turns the JSON objects of the index file into records, field by field. Chunks are converted one
 * at a time while the file is still being parsed, and the index itself comes last, when its blocks
 * are complete. Optional fields go through `ifPresent`, so that a file without them can still be
 * read, while the other fields are required.
 */
#include "knowledge/index/RAGIndexRecords.h"

#include "storage/JsonReader.h"

namespace {

RAGSource source(const JsonReader& read)
{
    // The status is looked up in the same table of names that the writer uses.
    return {.id = read.id(u"id"),
            .path = read.text(u"path"),
            .isDirectory = read.flag(u"isDirectory"),
            .dateAdded = read.isoDate(u"dateAdded"),
            .status = read.enumValue<RAGSourceStatus>(u"status", ragSourceStatusNames),
            .lastIndexedDate = read.ifPresent(&JsonReader::isoDate, u"lastIndexedDate"),
            .chunkCount = read.integer<qint64>(u"chunkCount"),
            .fileCount = read.ifPresent(&JsonReader::integer<qint64>, u"fileCount"),
            .errorMessage = read.ifPresent(&JsonReader::text, u"errorMessage"),
            .fingerprint = read.ifPresent(&JsonReader::text, u"fingerprint"),
            .mountPoint = read.ifPresent(&JsonReader::text, u"mountPoint")};
}

RAGConfiguration configuration(const JsonReader& read)
{
    QList<RAGSource> sources;
    // An exception from a single entry ends the reading of the whole index, so no source is
    // skipped silently.
    for (const JsonReader& entry : read.objects(u"sources"))
        sources.append(source(entry));
    return {.sources = sources,
            .isEnabled = read.flag(u"isEnabled"),
            .privacyMode = read.flag(u"privacyMode"),
            .lastIndexedDate = read.ifPresent(&JsonReader::isoDate, u"lastIndexedDate")};
}

// The reader has already taken out the valid elements. What is left is of the wrong kind: from
// `[0.5, "x"]`, the text remains, and the file is refused.
void requireEmptyList(const JsonReader& read, QStringView key)
{
    if (!read.list(key).isEmpty())
        JsonReader::refuse(key);
}

} // namespace

RAGChunk RAGIndexRecords::chunk(const QJsonObject& object, Embedding embedding)
{
    const JsonReader read(object);
    // This also refuses a chunk without the key, which would otherwise get an empty vector
    // unnoticed.
    requireEmptyList(read, u"embedding");
    return {.id = read.id(u"id"),
            .sourceId = read.id(u"sourceId"),
            .sourcePath = read.text(u"sourcePath"),
            .content = read.text(u"content"),
            .embedding = std::move(embedding),
            .startOffset = read.integer<qint64>(u"startOffset"),
            .endOffset = read.integer<qint64>(u"endOffset"),
            .fileName = read.text(u"fileName"),
            .fileChanged = read.ifPresent(&JsonReader::integer<qint64>, u"fileChanged")};
}

RAGIndex RAGIndexRecords::index(const QJsonObject& object, QList<ChunkBlock> blocks)
{
    const JsonReader read(object);
    // Catches entries of the list that aren't containers, such as a number between the chunks,
    // because only containers become records.
    requireEmptyList(read, u"chunks");
    return {.version = read.integer<qint64>(u"version"),
            .lastModified = read.isoDate(u"lastModified"),
            .configuration = configuration(read.object(u"configuration")),
            .blocks = std::move(blocks),
            .embeddingDimension = read.ifPresent(&JsonReader::integer<qint64>, u"embeddingDimension"),
            .embeddingModel = read.ifPresent(&JsonReader::text, u"embeddingModel")};
}
