#include "platform/linux/x11/CalcCells.h"

#include "platform/linux/x11/CalcTable.h"

#include <algorithm>
#include <numeric>
#include <QRegularExpression>
#include <QScopeGuard>
#include <QtEndian>
#include <QXmlStreamReader>
#include <zlib.h>

using namespace Qt::StringLiterals;

namespace {
/// Has the cells' places in the selection. When it's pasted, all other cells stay as they are.
const QString sylk = uR"(application/x-openoffice-sylk;windows_formatname="Sylk")"_s;
/// Shows which cells have a formula that only refers to selected cells. It has the cells' places in the sheet.
const QString document =
    uR"-(application/x-openoffice-embed-source-xml;windows_formatname="Star Embed Source (XML)")-"_s;
/// Has the contents of the cells, including their formulas.
const QString gnumeric = u"application/x-gnumeric"_s;
/// LibreOffice 25.2 and later also mark formulas in HTML, but only if the result is a number.
const QByteArray formulaInHtml = "data-sheets-formula=";
/// Names the selected range.
const QString location = uR"(application/x-openoffice-link;windows_formatname="Link")"_s;

QByteArray sylkOf(const QByteArray& cells)
{
    return "ID;PCALCOOO32\n" + cells + "E\n";
}

QByteArray sylkCell(CalcCells::Place place, const QString& text)
{
    const QByteArray escaped = text.toUtf8().replace(';', ";;").replace('\n', "\x1b :");
    return "C;X" + QByteArray::number(place.column) + ";Y" + QByteArray::number(place.row) + ";K\"" + escaped + "\"\n";
}

/// Where a range such as "List.B2:D6" begins in its sheet.
CalcCells::Place startOf(const QString& name)
{
    static const QRegularExpression firstCell(uR"(\.([A-Z]+)(\d+)[^.]*$)"_s);
    const QRegularExpressionMatch match = firstCell.match(name);
    CalcCells::Place start{match.captured(2).toInt(), 0};
    for (const QChar letter : match.captured(1))
        start.column = start.column * 26 + letter.unicode() - u'A' + 1;
    return start;
}

/// Returns a file from a ZIP archive, or nothing if the archive is damaged or the file is too large.
QByteArray unzipped(const QByteArray& archive, const QByteArray& name)
{
    constexpr qsizetype headerSize = 30;
    constexpr qsizetype maxSize = 1 << 28; // a megabyte from another program could become gigabytes
    const auto number = [&archive]<typename Number>(qsizetype place, Number) {
        return place >= 0 && place + qsizetype(sizeof(Number)) <= archive.size()
                   ? qFromLittleEndian<Number>(archive.constData() + place)
                   : Number();
    };
    const qsizetype entry = archive.lastIndexOf(name); // in the directory at the end
    const qsizetype header = number(entry - 4, quint32());
    const qsizetype start = header + headerSize + name.size() + number(header + headerSize - 2, quint16());
    z_stream stream{};
    if (entry < 0 || start >= archive.size() || inflateInit2(&stream, -MAX_WBITS) != Z_OK)
        return {};
    const auto atEnd = qScopeGuard([&stream] { inflateEnd(&stream); });
    QByteArray packed = archive.sliced(start);
    stream.next_in = reinterpret_cast<Bytef*>(packed.data());
    stream.avail_in = uInt(packed.size());
    QByteArray file;
    QByteArray piece(1 << 16, Qt::Uninitialized);
    int status = Z_OK;
    while (status == Z_OK && file.size() < maxSize) {
        stream.next_out = reinterpret_cast<Bytef*>(piece.data());
        stream.avail_out = uInt(piece.size());
        status = inflate(&stream, Z_NO_FLUSH);
        file.append(piece.constData(), piece.size() - stream.avail_out);
    }
    return status == Z_STREAM_END ? file : QByteArray();
}

/// The cells of a line, without the empty ones at its end, because models leave them out.
QStringList cellsOf(const QString& line)
{
    QStringList cells = line.split(u'\t');
    while (!cells.isEmpty() && cells.last().isEmpty())
        cells.removeLast();
    return cells;
}
} // namespace

CalcCells::CalcCells(const QMimeData& copy) : m_text(copy.text()), m_range(copy.data(location).split('\0').value(2))
{
    const QByteArray cellsInGnumeric = copy.data(gnumeric);
    static const QRegularExpression formulaInGnumeric(u"<gnm:Cell [^>]*>="_s);
    const qsizetype count = cellsInGnumeric.count("<gnm:Cell ");
    const bool isSingle = cellsInGnumeric.contains(R"( Cols="1" Rows="1")") || cellsInGnumeric.contains("<gnm:Merge>");
    m_isInGnumeric = !cellsInGnumeric.isEmpty();
    static const QRegularExpression start(uR"(BaseCol="\d+" BaseRow="\d+")"_s);
    if (m_isInGnumeric)
        m_range = start.match(QString::fromUtf8(cellsInGnumeric)).captured().toUtf8();
    m_isInseparable = m_isInGnumeric && (count > 1 || !isSingle);
    if (count == 1)
        m_kinds[{}] = QString::fromUtf8(cellsInGnumeric).contains(formulaInGnumeric) ? Kind::formula : Kind::text;
    // Only a formula can result in an empty text.
    static const QRegularExpression cell(uR"(^C;X(\d+);Y(\d+);K(""$|"|))"_s, QRegularExpression::MultilineOption);
    for (const auto& match : cell.globalMatch(QString::fromUtf8(copy.data(sylk)))) {
        const QString value = match.captured(3);
        m_kinds[{match.captured(2).toInt(), match.captured(1).toInt()}] = value.size() == 2   ? Kind::formula
                                                                          : value.size() == 1 ? Kind::text
                                                                                              : Kind::number;
    }
    noteFormulasAndHiddenRows(unzipped(copy.data(document), "content.xml"), startOf(QString::fromUtf8(m_range)));
    if (m_kinds.empty())
        return;
    m_first = m_last = m_kinds.begin()->first;
    for (const auto& [place, kind] : m_kinds) {
        m_first.column = std::min(m_first.column, place.column);
        m_last = {place.row, std::max(m_last.column, place.column)};
    }
    // In a range, numbers aren't replaced anyway.
    if (m_first == m_last && m_kinds[m_first] == Kind::number && copy.data(u"text/html"_s).contains(formulaInHtml))
        m_kinds[m_first] = Kind::formula;
}

bool CalcCells::areIn(const QMimeData& copy)
{
    return copy.hasFormat(sylk) || copy.hasFormat(gnumeric);
}

Pasteboard::Contents CalcCells::withFormatForLines(Pasteboard::Contents contents)
{
    const QByteArray text = contents.value(u"text/plain"_s);
    if (contents.contains(u"text/html"_s))
        return withTablesForCalc(std::move(contents));
    // Calc would drop the zero or the plus sign of a phone number, and the last digits of a card number.
    static const QRegularExpression digits(uR"(^(?:0|\+\d{5}|\d{15})\d+$)"_s);
    const bool isNumber = QString::fromUtf8(text).contains(digits);
    if (contents.contains(sylk) || (!text.contains('\n') && !isNumber))
        return contents;
    if (text.endsWith('\n'))
        contents.insert(u"application/x-libreoffice-tsvc"_s, text);
    else
        contents.insert(sylk, sylkOf(sylkCell({}, QString::fromUtf8(text))));
    return contents;
}

Pasteboard::Contents CalcCells::withFormulas(Pasteboard::Contents contents)
{
    const QByteArray html = contents.value(u"text/html"_s);
    if (html.count(formulaInHtml) <= unzipped(contents.value(document), "content.xml").count("table:formula="))
        return contents;
    // Calc would also prefer the result to the formula.
    static const QRegularExpression result(uR"( sdval="[^"]*"(?=[^>]* data-sheets-formula=))"_s);
    return {{u"text/plain"_s, contents.value(u"text/plain"_s)},
            {u"text/html"_s, QString::fromUtf8(html).remove(result).toUtf8()}};
}

void CalcCells::noteFormulasAndHiddenRows(const QByteArray& content, Place start)
{
    QXmlStreamReader xml(content);
    Place next{1 - start.row, 1};
    int rows = 1;
    while (!xml.atEnd()) {
        if (xml.readNext() != QXmlStreamReader::StartElement)
            continue;
        const QXmlStreamAttributes attributes = xml.attributes();
        const auto count = [&attributes](QLatin1StringView name) {
            return std::max(1, attributes.value(name).toInt());
        };
        if (xml.name() == "table-row"_L1) {
            next = {next.row + rows, 2 - start.column};
            rows = count("table:number-rows-repeated"_L1);
            for (int row = 0; row < rows && attributes.hasAttribute("table:visibility"_L1); ++row)
                m_hiddenRows.insert(next.row + row);
        } else if (xml.name().endsWith("table-cell"_L1)) {
            if (attributes.hasAttribute("table:formula"_L1))
                m_kinds[next] = Kind::formula;
            next.column += count("table:number-columns-repeated"_L1);
        }
    }
}

bool CalcCells::hasGaps() const
{
    const qsizetype rows = m_last.row - m_first.row + 1;
    return !m_text.isEmpty() && qsizetype(m_kinds.size()) < rows * (m_last.column - m_first.column + 1);
}

bool CalcCells::mayBeApart(const QString& primarySelection) const
{
    // Calc may still offer the text from before the last change.
    const auto layout = [](QString cells) {
        static const QRegularExpression text(u"[^\t\n]+"_s);
        return cells.replace(text, u"x"_s);
    };
    return layout(primarySelection) != layout(m_text);
}

Selection::CellReplacement CalcCells::replacedBy(const QString& text) const
{
    const auto kindOf = [this](Place place) {
        const auto cell = m_kinds.find(place);
        return cell == m_kinds.end() ? Kind::text : cell->second;
    };
    if (m_isInseparable || (m_isInGnumeric && text.contains(u'\n')))
        return {};
    const bool isSingle = m_first == m_last;
    // Without a format, the text counts as typed, so Calc also recognizes numbers and dates.
    if (isSingle && m_first == Place() && kindOf(m_first) != Kind::formula)
        return {.contents = Pasteboard::ofText(text)};

    const auto linesOf = [isSingle](const QString& cells) {
        return isSingle ? QStringList{cells} : cells.chopped(cells.endsWith(u'\n')).split(u'\n');
    };
    const QStringList before = linesOf(m_text);
    const QStringList after = linesOf(text);
    QList<int> rows(m_last.row - m_first.row + 1);
    std::iota(rows.begin(), rows.end(), m_first.row);
    if (rows.size() !=
        before.size()) // the text includes rows that the user has hidden, but not those hidden by a filter
        rows.removeIf([this](int row) { return m_hiddenRows.contains(row); });
    if (rows.size() != before.size() || rows.size() != after.size())
        return {};

    Selection::CellReplacement replacement;
    QByteArray changed;
    QSet<std::pair<int, QString>> numbers; ///< and results of formulas, with their columns
    QSet<std::pair<int, QString>> newValues;
    for (qsizetype line = 0; line < rows.size(); ++line) {
        const QStringList old = cellsOf(before[line]);
        const QStringList now = cellsOf(after[line]);
        if (now.size() < old.size() || m_first.column + now.size() - 1 > m_last.column)
            return {};
        for (int i = 0; i < now.size(); ++i) {
            const Place place{rows[line], m_first.column + i};
            const bool isText = kindOf(place) == Kind::text;
            if (!isText)
                numbers.insert({i, old.value(i)});
            if (now[i] == old.value(i))
                continue;
            newValues.insert({i, now[i]});
            if (isText)
                changed += sylkCell(place, now[i]);
            else
                replacement.isComplete = false;
        }
    }
    // If the rows have a new order, the text would end up beside the numbers of other rows.
    if (numbers.intersects(newValues))
        return {};
    if (!changed.isEmpty() || replacement.isComplete)
        replacement.contents = {{u"text/plain"_s, text.toUtf8()}, {sylk, sylkOf(changed)}};
    return replacement;
}
