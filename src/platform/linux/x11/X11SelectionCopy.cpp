/*
 * Judges what a program has copied by the formats, HTML and text of the clipboard data. The checks
 * look for traces that particular programs leave, such as LibreOffice's format names or the
 * browsers' containers for a page's own data. Nothing but the compiled patterns is kept between
 * calls, so the functions can be called in any order.
 */
#include "platform/linux/x11/X11SelectionCopy.h"

#include "platform/linux/x11/CalcCells.h"

#include <algorithm>
#include <QRegularExpression>

using namespace Qt::StringLiterals;

namespace {
bool hasFormatStartingWith(const QMimeData& copy, QLatin1String beginning)
{
    return std::ranges::any_of(copy.formats(), [&](const QString& format) { return format.startsWith(beginning); });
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
    // One final line break is allowed: "abc\n" passes, but "abc\ndef" doesn't.
    if (hasOnlyCaret && !copy.hasFormat(u"text/html"_s) && !text.chopped(text.endsWith(u'\n')).contains(u'\n'))
        return true;
    // Both browsers store the page's own data as UTF-16.
    constexpr QLatin1String wrappers[] = {"chromium/x-web-custom-data"_L1, "application/x-moz-custom-clipdata"_L1};
    return std::ranges::any_of(wrappers, [&](QLatin1String format) {
        // Without the zero bytes, ASCII characters in UTF-16 can be compared as single bytes. A
        // missing format gives empty data, which doesn't match.
        return copy.data(format).replace('\0', "").contains(R"("isFromEmptySelection":true)");
    });
}

Selection::Kind X11SelectionCopy::kind(const QMimeData& copy)
{
    using enum Selection::Kind;
    // An `a` element counts only with an `href`, so a mere anchor doesn't make the text
    // `formatted`.
    static const QRegularExpression object(uR"(<(?:img|table|a\s[^>]*href)\b)"_s,
                                           QRegularExpression::CaseInsensitiveOption);
    // If only cells are selected, Writer copies nothing but a table. It may be centered or indented.
    static const QRegularExpression onlyTable(uR"(<body[^>]*>(?:\s|<\w+>)*<table\b.*</table>(?:\s|</\w+>)*</body>)"_s,
                                              QRegularExpression::DotMatchesEverythingOption);
    if (CalcCells::areIn(copy))
        return cells;
    const QString html = copy.html();
    const bool isFromLibreOffice = hasFormatStartingWith(copy, "application/x-openoffice"_L1);
    // This has to come before the search for `object`, which also matches tables and would give
    // `formatted`.
    if (isFromLibreOffice && html.contains(onlyTable))
        return tableCells;
    const bool hasComment = isFromLibreOffice && html.contains(u"<!--"_s);
    return hasComment || html.contains(object) ? formatted : text;
}

bool X11SelectionCopy::isList(const QMimeData& copy)
{
    // Other programs also copy the list around the items.
    static const QRegularExpression onlyItems(uR"(^(?:<meta[^>]*>)?<li\b(?!.*<[ou]l\b).*</li>$)"_s,
                                              QRegularExpression::DotMatchesEverythingOption);
    // A list nested in an item also rules the copy out, because the lookahead searches everything
    // after the first item's start.
    return copy.html().contains(onlyItems);
}

QString X11SelectionCopy::text(const QMimeData& copy)
{
    static const QRegularExpression label(uR"(^(?: {4})+\S+ )"_s);
    QString text = copy.text();
    const QByteArray html = copy.data(u"text/html"_s);
    // After a whole paragraph, Chromium copies a blank line, which would become an empty paragraph.
    if (text.endsWith(u"\n\n"_s) && html.endsWith(R"(</p><br class="Apple-interchange-newline">)"))
        text.chop(1);
    QStringList lines = text.split(u'\n');
    const auto isLabeled = [](const QString& line) { return line.isEmpty() || line.contains(label); };
    const bool endsBelowList = text.endsWith(u'\n'); // pasted lines would get the format of the paragraph below
    // Labels are removed from all lines or from none, so a single unlabeled line leaves the text
    // as it is. Otherwise, "    1. Milk" and "    2. Eggs" become "Milk" and "Eggs".
    if (endsBelowList || !std::ranges::all_of(lines, isLabeled) || !html.contains("<li>"))
        return text;
    for (QString& line : lines)
        line.remove(label);
    return lines.join(u'\n');
}
