#include "actions/messages/KeyedArchive.h"

#include <QStringDecoder>

using namespace Qt::StringLiterals;

namespace {
/// Reads single objects from a binary property list. Doesn't follow references on its own, so a cycle can't cause an
/// endless loop. Anything outside the data counts as a missing object.
class BinaryPropertyList
{
public:
    /// The type is in the upper half of an object's first byte.
    enum class Type { missing = 0, ascii = 5, utf16 = 6, uid = 8, array = 10, dictionary = 13 };

    struct Object
    {
        Type type = Type::missing;
        qint64 count = 0; ///< the number of characters, elements, or pairs; for a UID, its number of bytes minus one
        qint64 start = 0; ///< where the object's content begins
    };

    explicit BinaryPropertyList(QByteArrayView bytes)
        : m_bytes(bytes), m_offsetWidth(number(bytes.size() - 26, 1)), m_referenceWidth(number(bytes.size() - 25, 1)),
          m_offsets(number(bytes.size() - 8, 8))
    {
    }

    Object top() const { return object(number(m_bytes.size() - 16, 8)); }

    Object value(const Object& dictionary, QLatin1StringView key) const
    {
        for (qint64 index = 0; dictionary.type == Type::dictionary && index < dictionary.count; ++index) {
            if (const Object name = member(dictionary, index); name.count == key.size() && text(name) == key)
                return member(dictionary, dictionary.count + index);
        }
        return {};
    }

    /// A UID refers to an element of the array. Any other object is returned unchanged.
    Object resolved(const Object& uid, const Object& array) const
    {
        if (uid.type != Type::uid)
            return uid;
        const qint64 index = number(uid.start, uid.count + 1);
        return array.type == Type::array && 0 <= index && index < array.count ? member(array, index) : Object();
    }

    std::optional<QString> text(const Object& string) const
    {
        if (string.type == Type::ascii && isInBounds(string.start, string.count))
            return QString::fromLatin1(m_bytes.sliced(string.start, string.count));
        if (string.type == Type::utf16 && isInBounds(string.start, 2 * string.count))
            return QString(QStringDecoder(QStringDecoder::Utf16BE)(m_bytes.sliced(string.start, 2 * string.count)));
        return {};
    }

private:
    bool isInBounds(qint64 start, qint64 size) const
    {
        return start >= 0 && size >= 0 && size <= m_bytes.size() - start;
    }

    /// Big-endian. A valid offset, count, or index is never larger than the data, so larger numbers are returned as -1.
    /// That way, sums can't overflow.
    qint64 number(qint64 start, qint64 width) const
    {
        if (width < 1 || width > 8 || !isInBounds(start, width))
            return -1;
        quint64 value = 0;
        for (const char byte : m_bytes.sliced(start, width))
            value = value << 8 | quint8(byte);
        return value <= quint64(m_bytes.size()) ? qint64(value) : -1;
    }

    Object object(qint64 reference) const
    {
        const qint64 start =
            reference < 0 || m_offsets < 0 ? -1 : number(m_offsets + reference * m_offsetWidth, m_offsetWidth);
        if (!isInBounds(start, 2))
            return {};
        const quint8 marker = m_bytes[start];
        if ((marker & 15) < 15)
            return {Type(marker >> 4), marker & 15, start + 1};
        const int width = 1 << (m_bytes[start + 1] & 15); // a larger count follows as a separate integer
        return {Type(marker >> 4), number(start + 2, width), start + 2 + width};
    }

    Object member(const Object& container, qint64 index) const
    {
        return object(number(container.start + index * m_referenceWidth, m_referenceWidth));
    }

    const QByteArrayView m_bytes;
    // These values are in the trailer, the last 32 bytes.
    const qint64 m_offsetWidth;
    const qint64 m_referenceWidth;
    const qint64 m_offsets; ///< where the table with the objects' offsets begins
};
} // namespace

std::optional<QString> KeyedArchive::attributedText(QByteArrayView archive)
{
    if (!archive.startsWith("bplist00"))
        return {};
    const BinaryPropertyList list(archive);
    const auto objects = list.value(list.top(), "$objects"_L1);
    const auto field = [&](const BinaryPropertyList::Object& owner, QLatin1StringView key) {
        return list.resolved(list.value(owner, key), objects);
    };

    std::optional<QString> blankText;
    for (const QLatin1StringView key : {"NSAttributedString"_L1, "root"_L1, "NS.object.0"_L1}) {
        const auto string = field(field(field(list.top(), "$top"_L1), key), "NSString"_L1);
        std::optional<QString> text = list.text(string);
        if (!text) // a mutable string has its text in another object
            text = list.text(field(string, "NS.string"_L1));
        if (text && !text->trimmed().isEmpty())
            return text;
        if (text)
            blankText = text;
    }
    return blankText;
}
