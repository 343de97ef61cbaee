#include "platform/linux/mail/Mork.h"

#include <algorithm>
#include <cctype>

namespace {
struct Damaged
{
};

[[noreturn]] void throwDamaged()
{
    throw Damaged();
}
} // namespace

std::optional<Mork> Mork::read(const QByteArray& text)
{
    try {
        return Mork(text);
    } catch (const Damaged&) {
        return {};
    }
}

Mork::Mork(const QByteArray& text) : m_text(text)
{
    while (const char start = peek()) {
        if (start == '<')
            readNames();
        else if (start == '[')
            readRow({});
        else if (start == '{')
            readTable();
        else if (start == '@')
            readGroupMarker();
        else
            throwDamaged();
    }
}

QByteArray Mork::Row::value(QByteArrayView column) const
{
    const auto cell = std::find_if(rbegin(), rend(), [&](const Cell& candidate) { return candidate.column == column; });
    const QByteArray text = cell == rend() ? QByteArray() : cell->value.toByteArray();
    QByteArray value;
    for (qsizetype index = 0; index < text.size(); ++index) {
        if (text[index] == '$') {
            value += QByteArray::fromHex(text.mid(index + 1, 2));
            index += 2;
        } else if (text[index] != '\\') {
            value += text[index];
        } else if (text.mid(++index, 1) != "\n") { // a backslash at the end of a line only breaks the line
            value += text.mid(index, 1);
        }
    }
    return value;
}

QHash<quint32, Mork::Row> Mork::rows(QByteArrayView kind) const
{
    QHash<quint32, Row> rows;
    for (const Table& table : m_tables) {
        if (table.kind != kind)
            continue;
        for (const Id& id : table.rows)
            rows.insert(id.second, m_rows.value(id));
    }
    return rows;
}

/// Skips whitespace and comments. Returns the next character without taking it, or 0 at the end.
char Mork::peek()
{
    while (m_position < m_text.size()) {
        if (m_text[m_position] == '/')
            takeWhile([](int character) { return int(character != '\n'); });
        else if (std::isspace(uchar(m_text[m_position])))
            ++m_position;
        else
            return m_text[m_position];
    }
    return 0;
}

bool Mork::takeIf(char expected)
{
    const char next = peek();
    if (!next)
        throwDamaged();
    m_position += next == expected;
    return next == expected;
}

void Mork::take(char expected)
{
    if (!takeIf(expected))
        throwDamaged();
}

QByteArrayView Mork::takeWhile(int (*matches)(int))
{
    const qsizetype start = m_position;
    while (m_position < m_text.size() && matches(uchar(m_text[m_position])))
        ++m_position;
    return QByteArrayView(m_text).sliced(start, m_position - start);
}

quint32 Mork::takeNumber()
{
    peek();
    bool isNumber = false;
    const quint32 number = takeWhile(std::isxdigit).toUInt(&isNumber, 16);
    if (!isNumber)
        throwDamaged();
    return number;
}

/// Takes a short name, or "^81", which refers to a longer one.
QByteArrayView Mork::takeName()
{
    return takeIf('^') ? m_columns.value(takeNumber()) : takeWhile(std::isalnum);
}

/// Takes the text up to the closing bracket, and the bracket itself.
QByteArrayView Mork::takeText()
{
    for (const qsizetype start = m_position; m_position < m_text.size(); ++m_position) {
        if (m_text[m_position] == ')')
            return QByteArrayView(m_text).sliced(start, m_position++ - start);
        m_position += m_text[m_position] == '\\';
    }
    throwDamaged();
}

/// Takes "3A", "3A:m", or "3A:^80".
Mork::Id Mork::takeId(QByteArrayView defaultScope)
{
    const quint32 number = takeNumber();
    return {takeIf(':') ? takeName() : defaultScope, number};
}

/// Takes "(^81=Lunch?)" or "(^81^17B)".
Mork::Cell Mork::takeCell()
{
    take('(');
    const QByteArrayView column = takeName();
    if (takeIf('='))
        return {column, takeText()};
    take('^');
    const quint32 number = takeNumber();
    const Names& names = takeIf(':') && takeName() == "c" ? m_columns : m_values;
    take(')');
    return {column, names.value(number)};
}

/// Reads "<(17B=Lunch?)>". Column names start with "<(a=c)>".
void Mork::readNames()
{
    take('<');
    Names* names = &m_values;
    while (!takeIf('>')) {
        if (takeIf('<')) {
            const auto [scope, value] = takeCell();
            names = scope == "a" && value == "c" ? &m_columns : names;
            take('>');
            continue;
        }
        take('(');
        const quint32 number = takeNumber();
        take('=');
        names->insert(number, takeText());
    }
}

/// Reads "[3A(^81^17B)]". After a minus sign, the row loses all its earlier cells.
Mork::Id Mork::readRow(QByteArrayView defaultScope)
{
    take('[');
    const bool isReplacement = takeIf('-');
    const Id id = takeId(defaultScope);
    Row& row = m_rows[id];
    if (isReplacement)
        row.clear();
    while (!takeIf(']'))
        row.append(takeCell());
    return id;
}

/// Reads "{(k^96:c)(s=9)1:m }". Only the kind of the table is needed.
void Mork::readProperties(Table& table)
{
    take('{');
    while (!takeIf('}')) {
        if (peek() != '(')
            takeId({});
        else if (const Cell cell = takeCell(); cell.column == "k")
            table.kind = cell.value;
    }
}

/// Reads "{1:^80 {(k^96:c)(s=9)} 3A [3B(^81^17B)] -39}". After a minus sign, the table loses one row, or all of them.
void Mork::readTable()
{
    take('{');
    const bool isReplacement = takeIf('-');
    const Id id = takeId({});
    Table& table = m_tables[id];
    if (isReplacement)
        table.rows.clear();
    while (!takeIf('}')) {
        if (peek() == '{') {
            readProperties(table);
            continue;
        }
        const bool isRemoved = takeIf('-');
        const Id row = peek() == '[' ? readRow(id.first) : takeId(id.first);
        if (isRemoved)
            table.rows.remove(row);
        else
            table.rows.insert(row);
    }
}

/// A change is between "@$${E{@" and "@$$}E}@". If a different mark follows, the change was never finished.
void Mork::readGroupMarker()
{
    const auto find = [this](QByteArrayView text) {
        const qsizetype position = m_text.indexOf(text, m_position + 1);
        return position < 0 ? m_text.size() : position;
    };
    const qsizetype end = std::min(find("@") + 1, m_text.size());
    const qsizetype nextGroup = find("@$$");
    const QByteArray marker = m_text.sliced(m_position, end - m_position);
    const bool isUnfinished = marker.startsWith("@$${") && !QByteArrayView(m_text).sliced(nextGroup).startsWith(
                                                               QByteArray(marker).replace('{', '}'));
    m_position = isUnfinished ? nextGroup : end;
}
