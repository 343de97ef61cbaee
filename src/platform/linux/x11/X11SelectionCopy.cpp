#include "platform/linux/x11/X11SelectionCopy.h"

#include <algorithm>
#include <QRegularExpression>

using namespace Qt::StringLiterals;

namespace {
constexpr QLatin1String allCells = "application/x-openoffice-sylk"_L1;

/// The full name, because LibreOffice adds details to it. Empty if there's no such format.
QString formatStartingWith(const QMimeData& copy, QLatin1String beginning)
{
    const QStringList formats = copy.formats();
    const auto found =
        std::ranges::find_if(formats, [&](const QString& format) { return format.startsWith(beginning); });
    return found == formats.end() ? QString() : *found;
}

bool hasFormatStartingWith(const QMimeData& copy, QLatin1String beginning)
{
    return !formatStartingWith(copy, beginning).isEmpty();
}

/// Whether a filter hides rows between the copied cells. Calc leaves them out of the text, but not out of `allCells`.
bool hasFilteredRows(const QMimeData& copy)
{
    static const QRegularExpression cell(uR"(^C;X\d+;Y(\d+);)"_s, QRegularExpression::MultilineOption);
    int rows = 0;
    for (const auto& match : cell.globalMatch(QString::fromUtf8(copy.data(formatStartingWith(copy, allCells)))))
        rows = std::max(rows, match.captured(1).toInt());
    const QString text = copy.text();
    return rows > text.count(u'\n') + (text.endsWith(u'\n') ? 0 : 1);
}

/// Whether the cells may have been selected one by one, with Ctrl held. Calc copies the others between them as empty.
bool mayBeApart(const QMimeData& copy)
{
    static const QRegularExpression gap(uR"(\n\t*\n|\t\t)"_s);
    return copy.text().trimmed().contains(gap);
}
} // namespace

bool X11SelectionCopy::isFromPlainLibreOffice(const QMimeData& copy)
{
    return hasFormatStartingWith(copy, "application/x-openoffice"_L1) &&
           !hasFormatStartingWith(copy, "application/x-libreoffice-internal-id"_L1);
}

bool X11SelectionCopy::isCaretLine(const QMimeData& copy, bool hasOnlyCaret)
{
    const QString text = copy.text();
    if (hasOnlyCaret && !copy.hasFormat(u"text/html"_s) && !text.chopped(text.endsWith(u'\n')).contains(u'\n'))
        return true;
    // Both browsers store the page's own data as UTF-16.
    constexpr QLatin1String wrappers[] = {"chromium/x-web-custom-data"_L1, "application/x-moz-custom-clipdata"_L1};
    return std::ranges::any_of(wrappers, [&](QLatin1String format) {
        return copy.data(format).replace('\0', "").contains(R"("isFromEmptySelection":true)");
    });
}

Pasteboard::SelectionKind X11SelectionCopy::kind(const QMimeData& copy)
{
    using enum Pasteboard::SelectionKind;
    static const QRegularExpression object(uR"(<(?:img|table|a\s[^>]*href)\b)"_s,
                                           QRegularExpression::CaseInsensitiveOption);
    if (!hasFormatStartingWith(copy, allCells))
        return copy.html().contains(object) ? formatted : text;
    if (hasFilteredRows(copy) || mayBeApart(copy))
        return apart;
    // Dates and phone numbers aren't numbers in Calc, but pasting them again would turn them into numbers.
    static const QRegularExpression number(uR"((?:^|[\t\n])[^\p{L}\t\n]*\d[^\p{L}\t\n]*(?:$|[\t\n]))"_s);
    const QString content = copy.text().trimmed();
    const bool hasSeveralCells = content.contains(u'\t') || content.contains(u'\n');
    return hasSeveralCells && (copy.html().contains(u" sdval="_s) || content.contains(number)) ? numbers : cells;
}

QString X11SelectionCopy::text(const QMimeData& copy)
{
    static const QRegularExpression label(uR"(^(?: {4})+\S+ )"_s);
    const QString text = copy.text();
    QStringList lines = text.split(u'\n');
    const auto isLabeled = [](const QString& line) { return line.isEmpty() || line.contains(label); };
    const bool endsBelowList = text.endsWith(u'\n'); // pasted lines would get the format of the paragraph below
    if (endsBelowList || !std::ranges::all_of(lines, isLabeled) || !copy.data(u"text/html"_s).contains("<li>"))
        return text;
    for (QString& line : lines)
        line.remove(label);
    return lines.join(u'\n');
}
