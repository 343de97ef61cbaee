/*
 * Extracts the text of an HTML email in two steps. flattened walks through the HTML once, drops
 * the tags, and leaves line breaks and link addresses in their place. textOfHtml then has Qt
 * resolve the entities and breaks, and removes surplus empty lines.
 */
#include "platform/linux/mail/HtmlText.h"

#include <QRegularExpression>
#include <QTextDocumentFragment>

using namespace Qt::StringLiterals;

namespace {
constexpr auto anyCase = Qt::CaseInsensitive;

// If the end is missing, the rest of the HTML counts as part of the tag, so the position never
// passes the end of the text.
qsizetype positionAfter(QStringView html, QStringView end, qsizetype from)
{
    const qsizetype found = html.indexOf(end, from, anyCase);
    return found < 0 ? html.size() : found + end.size();
}

/// Keeps only text, entities, and <br>. Don't pass the original HTML to Qt: it would open the style sheets in it,
/// and need seconds for nested tables.
QString flattened(QStringView html)
{
    static const QRegularExpression tagName(uR"(^<(/?[a-zA-Z0-9]+))"_s);
    static const QRegularExpression webLink(uR"(\shref\s*=\s*["']?(https?://[^"'\s<>]+))"_s,
                                            QRegularExpression::CaseInsensitiveOption);
    static const QStringList hiddenTags = u"style script title"_s.split(u' ');
    static const QStringList breakingTags =
        u"br hr p /p div /div tr li blockquote /h1 /h2 /h3 /h4 /table"_s.split(u' ');

    QString result, link;
    qsizetype linkStart = 0;
    for (qsizetype position = 0; position < html.size();) {
        const QChar next = position + 1 < html.size() ? html[position + 1] : QChar();
        // A "<" that doesn't begin a tag is text. "1 < 2" becomes "1 &lt; 2", so that Qt doesn't
        // take it for a tag either.
        if (html[position] != u'<' || !(next.isLetter() || next == u'/' || next == u'!' || next == u'?')) {
            result += html[position] == u'<' ? QStringView(u"&lt;") : html.sliced(position, 1);
            ++position;
            continue;
        }
        // A comment may contain ">", so only "-->" ends it.
        const qsizetype end =
            positionAfter(html, html.sliced(position).startsWith(u"<!--") ? QStringView(u"-->") : u">", position);
        const QString tag = html.sliced(position, end - position).toString();
        const QString name = tagName.match(tag).captured(1).toLower();
        // The content of a hidden tag is skipped together with its end tag. If that is missing,
        // the rest of the email is skipped.
        position =
            hiddenTags.contains(name) ? positionAfter(html, u">", positionAfter(html, u"</"_s.append(name), end)) : end;

        if (breakingTags.contains(name)) {
            result += u"<br>"_s;
        } else if (name == u"td" || name == u"th") {
            result += u' ';
        } else if (name == u"a") {
            // Empty for links that don't lead to the web, such as email addresses. Nothing is
            // added after their text.
            link = webLink.match(tag).captured(1);
            linkStart = result.size();
        } else if (name == u"/a" && !link.isEmpty()) {
            // Adds the address only if the link's text doesn't show it already.
            if (!QStringView(result).sliced(linkStart).contains(link))
                result += u" "_s + link + u' ';
            link.clear();
        }
    }
    return result;
}
} // namespace

QString textOfHtml(QStringView html)
{
    // Several empty lines, or lines with nothing but spaces, shrink to a single empty line.
    static const QRegularExpression gap(uR"(\n\s*\n\s*)"_s);
    return QTextDocumentFragment::fromHtml(flattened(html)).toPlainText().replace(gap, u"\n\n"_s).trimmed();
}
