/*
 * Streams the index as indented JSON into a device, through a buffer of 64 KiB. `member` writes a
 * key and then picks the `write` overload for the value's type, which calls `member` again for
 * nested records. The keys are sorted only because the calls are in alphabetical order, so a new
 * field has to be inserted at its place. Its name must also match the one in RAGIndexRecords.cpp.
 */
#include "base/Files.h"
#include "base/text/UuidText.h"
#include "knowledge/index/RAGIndexFile.h"
#include "knowledge/index/RapidJson.h"

#include <array>
#include <charconv>

namespace {

/// An output stream for RapidJSON, which writes single bytes.
class DeviceStream
{
public:
    using Ch = char;

    explicit DeviceStream(QIODevice& device) : m_device(device) {}

    void Put(char byte)
    {
        m_buffer[m_size++] = byte;
        // Flushing as soon as the buffer is full guarantees that there's room for the next byte.
        if (m_size == m_buffer.size())
            Flush();
    }

    /// If writing fails, the device remembers it, and `writeFileStreamed` reports it.
    void Flush() { m_device.write(m_buffer.data(), qint64(std::exchange(m_size, 0))); }

private:
    QIODevice& m_device;
    std::array<char, 1 << 16> m_buffer;
    size_t m_size = 0;
};

class IndexWriter
{
public:
    explicit IndexWriter(QIODevice& device) : m_stream(device), m_json(m_stream)
    {
        m_json.SetIndent(' ', 2);
        // Keeps the numbers of a vector on one line. Otherwise, each of them would get its own
        // line with indentation.
        m_json.SetFormatOptions(rapidjson::kFormatSingleLineArray);
    }

    void write(const RAGIndex& index)
    {
        m_json.StartObject();
        // The blocks go through the overload for lists, which opens a single array, and then
        // through the one for blocks, which adds no brackets: blocks of 2 and 3 chunks become one
        // list of 5. The chunks of a block must stay together, because the reader rebuilds the
        // blocks from neighbors.
        member("chunks", index.blocks);
        member("configuration", index.configuration);
        member("embeddingDimension", index.embeddingDimension);
        member("embeddingModel", index.embeddingModel);
        member("lastModified", index.lastModified);
        member("version", index.version);
        m_json.EndObject();
        m_stream.Flush();
    }

private:
    void write(const RAGChunk& chunk)
    {
        m_json.StartObject();
        member("content", chunk.content);
        member("embedding", chunk.embedding.values());
        member("endOffset", chunk.endOffset);
        member("fileChanged", chunk.fileChanged);
        member("fileName", chunk.fileName);
        member("id", chunk.id);
        member("sourceId", chunk.sourceId);
        member("sourcePath", chunk.sourcePath);
        member("startOffset", chunk.startOffset);
        m_json.EndObject();
    }

    void write(const RAGConfiguration& configuration)
    {
        m_json.StartObject();
        member("isEnabled", configuration.isEnabled);
        member("lastIndexedDate", configuration.lastIndexedDate);
        member("privacyMode", configuration.privacyMode);
        member("sources", configuration.sources);
        m_json.EndObject();
    }

    void write(const RAGSource& source)
    {
        m_json.StartObject();
        member("chunkCount", source.chunkCount);
        member("dateAdded", source.dateAdded);
        member("errorMessage", source.errorMessage);
        member("fileCount", source.fileCount);
        member("fingerprint", source.fingerprint);
        member("id", source.id);
        member("isDirectory", source.isDirectory);
        member("lastIndexedDate", source.lastIndexedDate);
        member("mountPoint", source.mountPoint);
        member("path", source.path);
        member("status", ragSourceStatusNames[int(source.status)].toString());
        m_json.EndObject();
    }

    /// The file doesn't have blocks, only a single list of all chunks.
    void write(const ChunkBlock& block)
    {
        for (const RAGChunk& chunk : *block)
            write(chunk);
    }

    // A QString is a range as well, but its own overload is preferred because it isn't a template.
    void write(const std::ranges::range auto& list)
    {
        m_json.StartArray();
        for (const auto& element : list)
            write(element);
        m_json.EndArray();
    }

    void write(const QString& text)
    {
        const QByteArray bytes = text.toUtf8();
        // The size counts UTF-8 bytes, not characters: "ä" has 2. Passing it also keeps null
        // characters within the text.
        m_json.String(bytes.constData(), rapidjson::SizeType(bytes.size()));
    }

    void write(const QUuid& id) { write(uuidText(id)); }
    // Stored in UTC and in whole seconds, so the milliseconds are lost when an index is saved and
    // read again.
    void write(const QDateTime& date) { write(date.toUTC().toString(Qt::ISODate)); }
    void write(bool boolean) { m_json.Bool(boolean); }
    void write(qint64 number) { m_json.Int64(number); }

    /// RapidJSON's own conversion is slower, and its result isn't always the shortest.
    void write(float number)
    {
        // The shortest form of a float has at most 15 characters, so the buffer can't be too
        // small. It has no terminating null, which is why the length is passed on.
        char digits[32];
        const char* end = std::to_chars(digits, std::end(digits), number).ptr;
        // The digits are written unchecked and without quotes. The number has to be finite,
        // because JSON has no notation for infinity or NaN.
        m_json.RawValue(digits, size_t(end - digits), rapidjson::kNumberType);
    }

    void member(const char* key, const auto& value)
    {
        m_json.Key(key);
        write(value);
    }

    // More specialized than the overload above, so it's chosen for optional values. An empty one
    // leaves out the key instead of writing null, and the reader's `ifPresent` expects just that.
    template <typename T> void member(const char* key, const std::optional<T>& value)
    {
        if (value)
            member(key, *value);
    }

    // Must be declared before `m_json`, which gets a reference to it in the constructor.
    DeviceStream m_stream;
    rapidjson::PrettyWriter<DeviceStream> m_json;
};

} // namespace

void RAGIndexFile::write(const QString& path, const RAGIndex& index)
{
    writeFileStreamed(path, [&index](QIODevice& file) { IndexWriter(file).write(index); }, ownerOnly);
}
