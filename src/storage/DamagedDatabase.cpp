/*
 * Recovers rows from a damaged SQLite file without using SQLite to read it. `copyRows` asks the
 * new database for its table's columns, then visits the old pages by number instead of following
 * the tree, so damaged inner pages don't hide the leaves. `rowsIn` finds the cells of a leaf page,
 * `rowAt` joins a record with its overflow pages, and `valuesOf` decodes it. Damage shows up as an
 * empty or missing result, and the row is skipped.
 */
#include "storage/DamagedDatabase.h"

#include "base/Files.h"
#include "storage/SqliteDatabase.h"

#include <bit>

using namespace Qt::StringLiterals;

// The terms are from SQLite's description of its file format, which is guaranteed not to change.

namespace {
constexpr qsizetype pageSize = 4096; // SQLite's default since 2016

/// Reads bytes from front to back. After the end, everything is 0 or empty.
class Bytes
{
public:
    explicit Bytes(QByteArrayView bytes) : m_rest(bytes) {}

    bool isIntact() const { return m_isIntact; }

    QByteArrayView take(quint64 count)
    {
        // One read past the end makes all later ones fail too, even shorter ones. Callers can
        // therefore read several things and check `isIntact` once.
        m_isIntact = m_isIntact && count <= quint64(m_rest.size());
        if (!m_isIntact)
            return {};
        const QByteArrayView taken = m_rest.first(qsizetype(count));
        m_rest = m_rest.sliced(qsizetype(count));
        return taken;
    }

    /// Integers are big-endian and signed.
    qint64 integer(int size)
    {
        const QByteArrayView bytes = take(size);
        // Starts with all bits set if the number is negative, so that the sign survives the
        // shifts: the single byte 0xff becomes -1, and 0x01 0x00 becomes 256.
        quint64 value = !bytes.isEmpty() && (bytes.front() & 0x80) ? ~quint64(0) : 0;
        for (const char byte : bytes)
            value = value << 8 | uchar(byte);
        return qint64(value);
    }

    /// Each byte has seven bits of the number, except for the ninth, which has eight.
    quint64 varint()
    {
        quint64 value = 0;
        for (int i = 0; i < 9; ++i) {
            // The mask undoes the sign extension of `integer`. The bytes 0x81 0x05 give 1 << 7 | 5
            // = 133. After the end, the byte is 0, which ends the loop.
            const quint64 byte = integer(1) & 0xff;
            if (i == 8)
                return value << 8 | byte;
            value = value << 7 | (byte & 0x7f);
            if (byte < 0x80)
                break;
        }
        return value;
    }

private:
    QByteArrayView m_rest;
    bool m_isIntact = true;
};

// The type determines how many bytes to take from `content`. Types 8 and 9 are the numbers 0 and 1
// and take none. From 12 on, even types are blobs and odd ones are text: 16 is a blob of two
// bytes, 17 a text of two bytes.
SqliteValue valueOf(quint64 serialType, Bytes& content)
{
    constexpr int sizes[] = {0, 1, 2, 3, 4, 6, 8};
    if (serialType == 0)
        return {};
    if (serialType < std::size(sizes))
        return content.integer(sizes[serialType]);
    if (serialType == 7)
        return std::bit_cast<double>(content.integer(8));
    if (serialType < 12)
        return qint64(serialType == 9);
    const QByteArrayView bytes = content.take((serialType - 12) / 2);
    return serialType % 2 == 0 ? SqliteValue(bytes.toByteArray()) : SqliteValue(QString::fromUtf8(bytes));
}

// A record consists of a header with the types, then the values in the same order, so two readers
// advance side by side.
std::optional<QList<SqliteValue>> valuesOf(const QByteArray& record)
{
    Bytes content(record);
    const quint64 headerSize = content.varint();
    // The header's size includes the size field itself, so start again from the front. Taking the
    // header then leaves `content` at the first value.
    content = Bytes(record);
    Bytes header(content.take(headerSize));
    header.varint();
    QList<SqliteValue> values;
    // Reading a type past the end of the header ends the loop before that type is used.
    for (quint64 type = header.varint(); header.isIntact(); type = header.varint())
        values.append(valueOf(type, content));
    return content.isIntact() ? std::optional(values) : std::nullopt;
}
} // namespace

DamagedDatabase::DamagedDatabase(const QString& path) : m_file(path)
{
    if (!m_file.open(QIODevice::ReadOnly))
        throw FileError(FileError::Kind::failed, path, m_file.errorString());
}

qsizetype DamagedDatabase::copyRows(SqliteDatabase& database)
{
    // The aggregates put everything into one row: the table's name, the number of columns, and
    // their names separated by commas. This relies on there being just one table.
    SqliteStatement table(database, u"SELECT t.name, count(*), group_concat(c.name) FROM sqlite_master t, "
                                    "pragma_table_info(t.name) c WHERE t.type = 'table'"_s);
    table.next();
    const qint64 columnCount = table.integer(1);
    // Two columns give `VALUES (?, ?, ?)`, with the row ID first. Rows that would break a
    // uniqueness rule, such as a repeated row ID, are ignored, so they don't end the transaction.
    const QString insert = u"INSERT OR IGNORE INTO %1 (rowid, %2) VALUES (?%3)"_s.arg(table.text(0), table.text(2),
                                                                                      u", ?"_s.repeated(columnCount));
    qsizetype copied = 0;
    database.transaction([&] {
        // The first page contains the table definitions.
        for (quint32 number = 2; number <= m_file.size() / pageSize; ++number) {
            for (const QList<SqliteValue>& row : rowsIn(page(number))) {
                // The extra value is the row ID. Leaf pages of a table with a different number of
                // columns are passed over here.
                if (row.size() != 1 + columnCount)
                    continue;
                database.execute(insert, row);
                ++copied;
            }
        }
    });
    return copied;
}

/// Returns an empty page if the file doesn't have a page with this number.
QByteArray DamagedDatabase::page(quint32 number)
{
    // Page numbers start at 1. A 0 is what ends a chain of overflow pages.
    const bool hasPage = number > 0 && m_file.seek((number - 1) * pageSize);
    const QByteArray page = hasPage ? m_file.read(pageSize) : QByteArray();
    return page.size() == pageSize ? page : QByteArray();
}

QList<QList<SqliteValue>> DamagedDatabase::rowsIn(const QByteArray& page)
{
    constexpr int tableLeaf = 13;
    Bytes header(page);
    // An empty page reads as type 0, so it's left out here too.
    if (header.integer(1) != tableLeaf)
        return {};
    header.take(2);
    const qint64 cellCount = header.integer(2);
    header.take(3);
    QList<QList<SqliteValue>> rows;
    for (qint64 cell = 0; cell < cellCount && header.isIntact(); ++cell) {
        // The mask keeps a damaged offset within the page, since `sliced` must not start beyond
        // the end. It also removes the sign extension.
        if (const auto row = rowAt(QByteArrayView(page).sliced(header.integer(2) & (pageSize - 1))))
            rows.append(*row);
    }
    return rows;
}

std::optional<QList<SqliteValue>> DamagedDatabase::rowAt(QByteArrayView pageFromCell)
{
    Bytes cell(pageFromCell);
    const quint64 size = cell.varint();
    const qint64 rowId = qint64(cell.varint());
    // No record can be larger than the file. Without this check, a damaged size could make the
    // loop below collect data almost endlessly.
    if (size > quint64(m_file.size()))
        return {};

    // A record that is too long continues in a chain of overflow pages.
    constexpr quint64 maxLocalSize = pageSize - 35;
    constexpr quint64 minLocalSize = (pageSize - 12) * 32 / 255 - 23;
    // With 5000 bytes, this is 489 + 4511 % 4092 = 908, and the other 4092 fill one overflow page.
    // With 4500 bytes, it would be 4500, which is more than the 4061 that fit, so only 489 stay
    // here. For sizes below 489 the subtraction wraps around, but then the result isn't used.
    const quint64 preferredSize = minLocalSize + (size - minLocalSize) % (pageSize - 4); // fills all overflow pages
    const quint64 localSize = size <= maxLocalSize            ? size
                              : preferredSize <= maxLocalSize ? preferredSize
                                                              : minLocalSize;
    QByteArray record = cell.take(localSize).toByteArray();
    quint32 next = localSize < size ? quint32(cell.integer(4)) : 0;
    // Each round adds bytes until the record has its full size, so even a chain that leads back to
    // itself comes to an end.
    while (cell.isIntact() && quint64(record.size()) < size) {
        const QByteArray overflow = page(next);
        if (overflow.isEmpty())
            return {};
        Bytes content(overflow);
        next = quint32(content.integer(4));
        record += content.take(std::min<quint64>(pageSize - 4, size - record.size()));
    }
    std::optional<QList<SqliteValue>> values = cell.isIntact() ? valuesOf(record) : std::nullopt;
    if (values)
        values->prepend(rowId);
    return values;
}
