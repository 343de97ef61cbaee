/*
 * Turns copied HTML into a small OpenDocument spreadsheet, so that Calc can paste its tables with
 * numbers and formulas. `rowsOf` lets Qt parse the HTML and returns plain strings, in which
 * formulas are already rewritten for their place in the sheet. A leading "=" is all that marks
 * them, and `writeCell` goes by it. `sheetWith` then writes the XML, and `zipped` packs it with
 * the manifest. The function names come from the installed office program, and are read only once.
 */
#include "platform/linux/x11/CalcTable.h"

#include "base/Files.h"

#include <QDataStream>
#include <QDirIterator>
#include <QLocale>
#include <QRegularExpression>
#include <QStandardPaths>
#include <QtEndian>
#include <QTextDocument>
#include <QTextDocumentFragment>
#include <QTextTable>
#include <QXmlStreamWriter>
#include <zlib.h>

using namespace Qt::StringLiterals;

namespace {
const QString document =
    uR"-(application/x-openoffice-embed-source-xml;windows_formatname="Star Embed Source (XML)")-"_s;
/// Without this format, Calc would insert the document as a picture. Only its name matters, which says that the
/// document is from Calc.
const QString description =
    uR"-(application/x-openoffice-objectdescriptor-xml;windows_formatname="Star Object Descriptor (XML)";)-"
    uR"-(classname="47BBB4CB-CE4C-4E80-a591-42d9ae74950f")-"_s;

// The path of the sheet has to match the file name that `withTablesForCalc` uses.
const QByteArray manifest = R"(<?xml version="1.0"?>
<m:manifest xmlns:m="urn:oasis:names:tc:opendocument:xmlns:manifest:1.0" m:version="1.2">
<m:file-entry m:full-path="/" m:media-type="application/vnd.oasis.opendocument.spreadsheet"/>
<m:file-entry m:full-path="content.xml" m:media-type="text/xml"/>
</m:manifest>)";

const QString office = u"urn:oasis:names:tc:opendocument:xmlns:office:1.0"_s;
const QString table = u"urn:oasis:names:tc:opendocument:xmlns:table:1.0"_s;
const QString text = u"urn:oasis:names:tc:opendocument:xmlns:text:1.0"_s;

/// The English names of Calc's functions, by their names in the languages that are installed: "SUMME" means "SUM".
const QHash<QString, QString>& functionNames()
{
    static const QHash<QString, QString> names = [] {
        QHash<QString, QString> found;
        // Links are followed, because `resource` is looked for next to the real program.
        const QFileInfo program(QFileInfo(QStandardPaths::findExecutable(u"soffice"_s)).canonicalFilePath());
        QDirIterator files(program.path() + u"/resource"_s, {u"for.mo"_s}, QDir::Files, QDirIterator::Subdirectories);
        while (files.hasNext()) {
            const QByteArray content = readFileIfPossible(files.next());
            // A number past the end counts as 0, so an empty file has no entries.
            const auto number = [&content](qsizetype place) {
                return place + 4 <= content.size() ? qFromLittleEndian<quint32>(content.constData() + place) : 0;
            };
            // An entry has eight bytes: the length of the text, then its place in the file. The
            // header says where the entries begin, at 12 for the originals and at 16 for the
            // translations, and both have the same order.
            const auto text = [&](qsizetype entry) { return content.mid(number(entry + 4), number(entry)); };
            for (quint32 i = 0; i < number(8); ++i) {
                // Before the English name, there's a context that ends with this character.
                const QString english = QString::fromUtf8(text(number(12) + 8 * i)).section(u'\4', 1);
                found.insert(QString::fromUtf8(text(number(16) + 8 * i)), english);
            }
        }
        // A name that's also English keeps its English meaning, even if another language uses it
        // for a different function. `storedName` returns names unchanged if they aren't found
        // here.
        for (const QString& english : found.values())
            found.remove(english);
        return found;
    }();
    return names;
}

/// The name that Calc stores for a function.
QString storedName(const QString& function)
{
    // Calc stores these with a prefix and a single capital: "EDATE" becomes
    // "com.sun.star.sheet.addin.Analysis.getEdate".
    static const QRegularExpression addIn(
        uR"(^(?:ACCRINTM?|AMOR(?:DE|LI)[GN]R?C|BESSEL[IJKY]|(?:BIN|DEC|HEX|OCT)2(?:BIN|DEC|HEX|OCT)|COMPLEX|COUP\w+|DELTA|)"
        uR"(DISC|DOLLAR(?:DE|FR)|EDATE|EOMONTH|ERFC?|FACTDOUBLE|FVSCHEDULE|GESTEP|IM[A-Z]\w+|INTRATE|MDURATION|MROUND|)"
        uR"(MULTINOMIAL|PRICE\w*|QUOTIENT|RANDBETWEEN|RECEIVED|SERIESSUM|SQRTPI|TBILL\w+|WORKDAY|XIRR|XNPV|YEARFRAC|)"
        uR"(YIELD\w*)$)"_s);
    const QString name = functionNames().value(function, function);
    return name.contains(addIn) ? u"com.sun.star.sheet.addin.Analysis.get"_s + name[0] + name.sliced(1).toLower()
                                : name;
}

/// Models write formulas as if the table began in A1. But there may be `above` rows above it, and the user may paste it
/// anywhere, so even absolute references to its cells have to be relative.
QString placedFormula(const QString& formula, const QTextTable& cells, qsizetype above)
{
    // Quoted texts and arrays come first, so that nothing inside them is taken for a reference, a
    // name, or a separator. Only columns A to Z count as references. "AB12" matches as a name, and
    // stays as it is.
    static const QRegularExpression part(
        uR"("[^"]*"|\{[^}]*\}|\$?\b([A-Z])\$?(\d+)\b(?!\()|([\pL_][\pL\d._]*)|[,;!])"_s);
    // Semicolons in texts and arrays say nothing about how arguments are separated. In
    // "=IF(A1>0,5;1;2)", the others show that "0,5" is a decimal, so it becomes "0.5".
    static const QRegularExpression quoted(uR"("[^"]*"|\{[^}]*\})"_s);
    // Where decimals have a comma, arguments are separated by semicolons.
    const bool hasDecimalCommas = QString(formula).remove(quoted).contains(u';');
    QString placed;
    qsizetype end = 0;
    for (const QRegularExpressionMatch& match : part.globalMatch(formula)) {
        const QString column = match.captured(1);
        const int row = match.captured(2).toInt();
        // With two rows above a table of three columns and four rows, "$B$4" becomes "B6".
        // References to cells outside the table keep their row and dollar signs.
        const bool isInTable = !column.isEmpty() && column[0].unicode() - u'A' < cells.columns() && row <= cells.rows();
        // In arrays, the semicolons have to be replaced before the commas, or both would end up
        // the same: "{1,2;3,4}" becomes "{1;2|3;4}".
        QString text = match.captured();
        if (isInTable)
            text = column + QString::number(row + above);
        else if (match.hasCaptured(3))
            text = storedName(text);
        else if (text.startsWith(u'{'))
            text.replace(u';', u'|').replace(u',', u';');
        else if (text == u",")
            text = hasDecimalCommas ? u"."_s : u";"_s;
        else if (text == u"!") // after the name of a sheet
            text = u"."_s;
        placed += formula.sliced(end, match.capturedStart() - end) + text;
        end = match.capturedEnd();
    }
    return placed + formula.sliced(end);
}

/// The tables' rows. Each paragraph next to a table is a row, too.
QList<QStringList> rowsOf(const QString& html)
{
    QTextDocument page;
    page.setHtml(html);
    QList<QStringList> rows;
    for (auto part = page.rootFrame()->begin(); !part.atEnd(); ++part) {
        const auto* const cells = qobject_cast<QTextTable*>(part.currentFrame());
        // Qt also has empty paragraphs around tables. As rows, they would move everything below
        // them.
        if (!cells && !part.currentBlock().text().trimmed().isEmpty())
            rows.append({part.currentBlock().text()});
        // Has to be counted before this table adds its own rows. After a heading and a table of
        // three rows, it's 4.
        const qsizetype above = rows.size();
        for (int row = 0; cells && row < cells->rows(); ++row) {
            rows.emplaceBack();
            for (int column = 0; column < cells->columns(); ++column) {
                QTextCursor cell = cells->cellAt(row, column).firstCursorPosition();
                cell.setPosition(cells->cellAt(row, column).lastPosition(), QTextCursor::KeepAnchor);
                // Unlike the cursor's `selectedText`, this has line feeds between paragraphs, and
                // `writeCell` splits the text there.
                const QString content = cell.selection().toPlainText();
                rows.last().append(content.startsWith(u'=') ? placedFormula(content, *cells, above) : content);
            }
        }
    }
    return rows;
}

void writeCell(QXmlStreamWriter& xml, const QString& cell)
{
    // Not phone numbers, which would lose their leading zero, or long numbers, which would lose their last digits.
    static const QRegularExpression number(uR"(^-?(?!0\d)[\d.,]{1,15}$)"_s);
    // The pattern only checks the characters. Whether "1,5" is a number depends on the user's
    // language, and something like "1.2.3" fails here and is written as text.
    bool isNumber = cell.contains(number);
    const double value = isNumber ? QLocale().toDouble(cell, &isNumber) : 0;
    xml.writeStartElement(table, u"table-cell"_s);
    if (cell.startsWith(u'=')) {
        xml.writeAttribute(table, u"formula"_s, u"oooc:"_s + cell);
    } else if (isNumber) {
        xml.writeAttribute(office, u"value-type"_s, u"float"_s);
        // Always has a decimal point, whatever the language, and just enough digits to read back
        // the same value.
        xml.writeAttribute(office, u"value"_s, QString::number(value, 'g', QLocale::FloatingPointShortest));
    } else {
        xml.writeAttribute(office, u"value-type"_s, u"string"_s);
        // An empty cell still gets one empty paragraph.
        for (const QString& line : cell.split(u'\n'))
            xml.writeTextElement(text, u"p"_s, line);
    }
    xml.writeEndElement();
}

QByteArray sheetWith(const QList<QStringList>& rows)
{
    QByteArray sheet;
    QXmlStreamWriter xml(&sheet);
    xml.writeStartDocument();
    xml.writeNamespace(office, u"office"_s);
    xml.writeNamespace(table, u"table"_s);
    xml.writeNamespace(text, u"text"_s);
    // The writer can't tell that the formulas need this prefix, because it's inside the
    // attributes' values. So it has to be declared here.
    xml.writeNamespace(u"http://openoffice.org/2004/calc"_s, u"oooc"_s);
    xml.writeStartElement(office, u"document-content"_s);
    xml.writeStartElement(office, u"body"_s);
    xml.writeStartElement(office, u"spreadsheet"_s);
    xml.writeStartElement(table, u"table"_s);
    for (const QStringList& row : rows) {
        xml.writeStartElement(table, u"table-row"_s);
        for (const QString& cell : row)
            writeCell(xml, cell);
        xml.writeEndElement();
    }
    // Also closes the four elements that are still open.
    xml.writeEndDocument();
    return sheet;
}

/// An uncompressed ZIP archive.
QByteArray zipped(const QList<std::pair<QByteArray, QByteArray>>& files)
{
    constexpr quint16 version = 20;
    QByteArray archive;
    QByteArray directory;
    QDataStream local(&archive, QIODevice::WriteOnly);
    QDataStream central(&directory, QIODevice::WriteOnly);
    // ZIP requires this order, but QDataStream's default is the opposite.
    local.setByteOrder(QDataStream::LittleEndian);
    central.setByteOrder(QDataStream::LittleEndian);
    for (const auto& [name, data] : files) {
        // The directory refers to each file by the place of its header, so this is noted before
        // anything is written.
        const auto start = quint32(archive.size());
        // Both headers of a file have these fields in the same order. The two sizes are equal
        // because nothing is compressed.
        const auto writeFacts = [&](QDataStream& header) {
            const auto checksum =
                quint32(crc32(0, reinterpret_cast<const Bytef*>(data.constData()), uInt(data.size())));
            header << version << quint16() << quint16() << quint32() // without flags, compression, and a date
                   << checksum << quint32(data.size()) << quint32(data.size()) << quint16(name.size()) << quint16();
        };
        local << quint32(0x04034b50);
        writeFacts(local);
        local.writeRawData(name.constData(), int(name.size()));
        local.writeRawData(data.constData(), int(data.size()));
        central << quint32(0x02014b50) << version;
        writeFacts(central);
        central << quint16() << quint16() << quint16() << quint32() << start; // without a comment and attributes
        central.writeRawData(name.constData(), int(name.size()));
    }
    // The directory begins where the last file ends. The final record needs this place, so it's
    // noted before the directory is appended.
    const auto start = quint32(archive.size());
    local.writeRawData(directory.constData(), int(directory.size()));
    // The empty number stands for two disk numbers. The count is there twice, for this disk and
    // for the whole archive.
    local << quint32(0x06054b50) << quint32() << quint16(files.size()) << quint16(files.size())
          << quint32(directory.size()) << start << quint16();
    return archive;
}
} // namespace

// Keeps the other formats. Without HTML, this would add an empty sheet, so
// `CalcCells::withFormatForLines` checks for that first.
Pasteboard::Contents withTablesForCalc(Pasteboard::Contents contents)
{
    const QList<QStringList> rows = rowsOf(QString::fromUtf8(contents.value(u"text/html"_s)));
    contents.insert(document, zipped({{"content.xml", sheetWith(rows)}, {"META-INF/manifest.xml", manifest}}));
    contents.insert(description, {});
    return contents;
}
