/*
 * Parses the index file as a stream, without ever holding its whole JSON in memory. RapidJSON
 * calls the reader for each token, and a stack of open containers tells it where in the document
 * it is. Vectors and chunks are taken out on the way, and everything else is collected as Qt
 * values. At the end, the remaining root object and the finished blocks are combined into the
 * index. Syntax errors and invalid records both end as a corrupted index.
 */
#include "base/Files.h"
#include "base/Json.h"
#include "knowledge/index/RAGIndexFile.h"
#include "knowledge/index/RAGIndexRecords.h"
#include "knowledge/index/RapidJson.h"
#include "knowledge/RAGError.h"

#include <array>
#include <charconv>
#include <QFile>
#include <QJsonArray>

namespace {

/// Builds Qt's JSON values from RapidJSON's events, except for what takes up the most space: the numbers of a vector
/// are stored directly, and each chunk becomes a record as soon as it's complete.
class IndexReader : public rapidjson::BaseReaderHandler<rapidjson::UTF8<>, IndexReader>
{
public:
    RAGIndex finish()
    {
        // The last block is still open, because a block is otherwise only closed when a chunk of
        // another file follows.
        endBlock();
        return RAGIndexRecords::index(m_root.toObject(), std::move(m_blocks));
    }

    bool Null() { return add(QJsonValue::Null); }
    bool Bool(bool boolean) { return add(boolean); }
    bool String(const char* text, rapidjson::SizeType size, bool) { return add(QString::fromUtf8(text, size)); }

    /// RapidJSON's own conversion is either slow or inexact in the last digit.
    bool RawNumber(const char* digits, rapidjson::SizeType size, bool)
    {
        double number = 0;
        // Returning false stops the parser. This also refuses numbers that are out of range, such
        // as 1e999.
        if (std::from_chars(digits, digits + size, number).ec != std::errc())
            return false;
        // Only numbers directly in the "embedding" list go to the vector. Anything else in there
        // lands in the container's elements, and `RAGIndexRecords::chunk` then refuses the list
        // because it isn't empty.
        if (m_openContainers.empty() || m_openContainers.back().place != Place::embedding)
            return add(number);
        m_vector.push_back(number);
        return true;
    }

    bool Key(const char* text, rapidjson::SizeType size, bool)
    {
        m_openContainers.back().key = QString::fromUtf8(text, size);
        return true;
    }

    bool StartObject() { return open(true); }
    bool StartArray() { return open(false); }
    bool EndObject(rapidjson::SizeType) { return close(); }
    bool EndArray(rapidjson::SizeType) { return close(); }

private:
    enum class Place { root, chunks, chunk, embedding, other };

    /// An object or a list that isn't complete yet.
    struct Container
    {
        Place place;
        bool isObject;
        QString key = {};
        QJsonObject members = {};
        QJsonArray elements = {};
    };

    // Must be called before the new container is pushed, because it looks at the parent. The
    // root's key "chunks" leads to `chunks`, each container in there is a `chunk`, and its key
    // "embedding" leads to `embedding`. The same keys elsewhere have no special meaning.
    Place nextPlace() const
    {
        if (m_openContainers.empty())
            return Place::root;
        const Container& parent = m_openContainers.back();
        if (parent.place == Place::root && parent.key == u"chunks")
            return Place::chunks;
        if (parent.place == Place::chunk && parent.key == u"embedding")
            return Place::embedding;
        return parent.place == Place::chunks ? Place::chunk : Place::other;
    }

    bool open(bool isObject)
    {
        constexpr size_t maxDepth = 64; // limited because the parser is recursive
        m_openContainers.push_back({nextPlace(), isObject});
        return m_openContainers.size() <= maxDepth;
    }

    bool close()
    {
        const Container closed = std::move(m_openContainers.back());
        // The container has to be off the stack before `add`, so that its value goes to the
        // parent, or becomes the root if there's none.
        m_openContainers.pop_back();
        if (closed.place != Place::chunk)
            return add(closed.isObject ? QJsonValue(closed.members) : QJsonValue(closed.elements));

        // A finished chunk isn't added to its parent, so the "chunks" list stays empty, as
        // `RAGIndexRecords::index` requires.
        RAGChunk chunk = RAGIndexRecords::chunk(closed.members, Embedding(m_vector));
        // Otherwise, the next chunk's vector would start with the numbers of this one.
        m_vector.clear();
        // The file has no marks between blocks, so a new one starts where the source or the path
        // changes: chunks of the files A, A, B become blocks of 2 and 1. The source matters too,
        // because two sources can contain the same file.
        if (!m_block.empty() && (chunk.sourceId != m_block[0].sourceId || chunk.sourcePath != m_block[0].sourcePath))
            endBlock();
        m_block.push_back(std::move(chunk));
        return true;
    }

    bool add(const QJsonValue& value)
    {
        if (m_openContainers.empty())
            m_root = value;
        else if (m_openContainers.back().isObject)
            m_openContainers.back().members.insert(m_openContainers.back().key, value);
        else
            m_openContainers.back().elements.append(value);
        return true;
    }

    void endBlock()
    {
        if (!m_block.empty())
            m_blocks.append(blockOf(std::exchange(m_block, {})));
    }

    std::vector<Container> m_openContainers;
    QJsonValue m_root;
    std::vector<double> m_vector;
    std::vector<RAGChunk> m_block;
    QList<ChunkBlock> m_blocks;
};

} // namespace

RAGIndex RAGIndexFile::read(const QString& path)
try {
    const std::unique_ptr<FILE, int (*)(FILE*)> file(std::fopen(QFile::encodeName(path).constData(), "re"),
                                                     std::fclose);
    // `errno` is read first, before another call can overwrite it.
    if (const int error = errno; !file)
        throw FileError(error == ENOENT ? FileError::Kind::notFound : FileError::Kind::failed, path,
                        qt_error_string(error));

    std::array<char, 1 << 16> buffer;
    rapidjson::FileReadStream stream(file.get(), buffer.data(), buffer.size());
    IndexReader reader;
    // The flag makes RapidJSON pass numbers as text to `RawNumber`. A JsonError from a chunk
    // leaves the parser as an exception and is caught below.
    if (rapidjson::Reader().Parse<rapidjson::kParseNumbersAsStringsFlag>(stream, reader).IsError())
        throw RAGError(RAGError::Kind::indexCorrupted);
    return reader.finish();
} catch (const JsonError&) {
    throw RAGError(RAGError::Kind::indexCorrupted);
}
