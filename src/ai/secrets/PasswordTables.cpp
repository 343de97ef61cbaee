#include "ai/secrets/PasswordTables.h"

#include "ai/secrets/PasswordPatterns.h"
#include "base/text/Text.h"

#include <QRegularExpression>
#include <re2/re2.h>

using namespace Qt::StringLiterals;

namespace {
constexpr qsizetype maxTables = 100;
/// A word at the end of a line or cell that could be a password.
const QString lastWord = uR"((?=\S*\pL)(?=\S*\d)[^\s()<>{}\[\]"'`]{5,}$)"_s;

QString textOf(re2::StringPiece piece)
{
    return QString::fromUtf8(piece.data(), qsizetype(piece.size()));
}

DetectedSecret tableOf(re2::StringPiece rows)
{
    const QString text = textOf(rows).trimmed();
    auto table = DetectedSecret::of(u"Passwords in a table"_s, text);
    table.masked = firstCharacters(text.section(u'\n', 0, 0).trimmed(), 60); // the column names aren't secret
    return table;
}

/// Whether the table is something like "Questions about passwords;Answers": it has sentences, and no cell with a single
/// word that could be a password.
bool containsQuestions(const QString& table)
{
    static const QRegularExpression separator(u"[,;\t|]"_s);
    const QString columnSeparator = QRegularExpression::escape(
        separator.match(table).captured()); // the header has only plain words, so this is the separator
    const QRegularExpression singleWordLine(uR"((?m)(?:^|%1) *"?[^\s"%1]{4,}"? *(?:%1|\r?$))"_s.arg(columnSeparator));
    return table.contains(u'?') && !table.section(u'\n', 1).contains(singleWordLine);
}

/// Returns the size of the rows at the beginning of `text`, or 0 if there's no password in the right column. In text
/// from a PDF, there are only spaces between the columns, and in a passage from a file, only a single one.
size_t rowsBelow(const QString& textBefore, const QString& textAfter, re2::StringPiece text)
{
    static const QRegularExpression wideGap(u"(?<! ) {2,}"_s); // without the first part, every space in a gap counts
    static const QRegularExpression anyGap(u"(?<! ) +"_s);
    static const QRegularExpression noTitle(uR"((?:^|\s)(?!\p{Lu}))"_s);
    static const QRegularExpression password(u'^' + lastWord);
    const QString otherColumnNames = textBefore + textAfter;
    const bool isWide = otherColumnNames.contains(u"  ");
    const QRegularExpression& gap = isWide ? wideGap : anyGap;
    const qsizetype column = textBefore.count(gap);
    const qsizetype columns = column + 1 + textAfter.count(gap);
    // Two lines of prose may happen to have the same number of words.
    if (!isWide && (columns < 3 || otherColumnNames.trimmed().contains(noTitle)))
        return 0;

    constexpr int maxRowsWithoutPassword = 5; // limits the work if the text has nothing but headers
    bool hasPassword = false;
    size_t size = 0;
    for (int row = 0; size < text.size() && (hasPassword || row < maxRowsWithoutPassword); ++row) {
        const size_t end = std::min(text.find('\n', size), text.size() - 1) + 1;
        const QString line = textOf(text.substr(size, end - size)).trimmed();
        const QStringList cells = line.split(gap);
        // Text from a PDF may have empty lines between rows.
        if (!line.isEmpty() && (cells.size() < 2 || (!isWide && cells.size() != columns)))
            break;
        hasPassword |= cells.size() == columns && cells[column].contains(password);
        size = end;
    }
    return hasPassword ? size : 0;
}

/// Returns the size of the lines like "Shop: …" or "Shop - …" at the beginning of `text`, or 0 if there's no password
/// among them.
size_t listBelow(re2::StringPiece text)
{
    static const QRegularExpression entry(
        uR"(^(?:[-*•]\s+)?\pL[^:]{0,40}(?::| [-–=])\s+(?:\S+(?:@\S+|[,;]| [/|–-])\s+)?\S+$)"_s);
    static const QRegularExpression password(uR"((?::| [-–=]).*\s)"_s + lastWord);
    bool hasPassword = false;
    size_t size = 0;
    while (size < text.size()) {
        const size_t end = std::min(text.find('\n', size), text.size() - 1) + 1;
        const QString line = textOf(text.substr(size, end - size)).trimmed();
        if (!line.isEmpty() && !line.contains(entry))
            break;
        hasPassword |= line.contains(password);
        size = end;
    }
    return hasPassword ? size : 0;
}

/// Returns one entry for each header that has passwords below it.
QList<DetectedSecret> tablesBelow(const RE2& header, re2::StringPiece text)
{
    QList<DetectedSecret> tables;
    re2::StringPiece found[3]; // the line and, for an aligned header, what comes before and after the name
    const int groups = 1 + header.NumberOfCapturingGroups();
    while (tables.size() < maxTables && header.Match(text, 0, text.size(), RE2::UNANCHORED, found, groups)) {
        text.remove_prefix(size_t(found[0].end() - text.begin()));
        const size_t rows = groups > 1 ? rowsBelow(textOf(found[1]), textOf(found[2]), text) : listBelow(text);
        if (rows > 0)
            tables.append(tableOf({found[0].begin(), found[0].size() + rows}));
        text.remove_prefix(rows);
    }
    return tables;
}
} // namespace

QList<DetectedSecret> passwordTables(const QString& text)
{
    static const auto* const table = new RE2(u"(?:%1)"_s.arg(PasswordPatterns::table()).toStdString());
    const QByteArray bytes = text.toUtf8().replace("\\n", "\n").replace("\\t", "\t"); // prompts can hold emails as JSON
    const re2::StringPiece all(bytes.constData(), size_t(bytes.size()));
    static const auto* const header = new RE2(PasswordPatterns::alignedHeader().toStdString());
    static const auto* const heading = new RE2(PasswordPatterns::listHeading().toStdString());
    QList<DetectedSecret> tables = tablesBelow(*header, all) + tablesBelow(*heading, all);
    re2::StringPiece found;
    for (size_t from = 0; tables.size() < maxTables && table->Match(all, from, all.size(), RE2::UNANCHORED, &found, 1);
         from = size_t(found.end() - all.begin())) {
        if (!containsQuestions(textOf(found).trimmed()))
            tables.append(tableOf(found));
    }
    return tables;
}
