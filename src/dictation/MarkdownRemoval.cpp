#include "dictation/MarkdownRemoval.h"

#include "platform/KnownPages.h"

#include <QRegularExpression>

using namespace Qt::StringLiterals;

namespace {
/// "**Decisions**" and "- **Tom:** brings cake", but not "2 ** 3", "f(**a, **b)", "src/**/test/**", or "Price**"
const QRegularExpression boldText(uR"((?<![\w*/\\])(\*{2,3})(?![\s*/])([^\n]*?[^\s*/])\1(?![\w*/]))"_s);

/// "## Decisions", and "# Minutes" above a blank line. A single # may also be a comment, or mean a number.
const QRegularExpression heading(uR"(^(?:#{2,6}|#(?=[^\n]*(?:\n\h*\n|\n##|\n?\z)))\h+(?![\s\p{Ll}]))"_s,
                                 QRegularExpression::MultilineOption | QRegularExpression::UseUnicodePropertiesOption);

/// "*check*", "---" on a line of its own, and the asterisk before a list's item. Only in Markdown are they marks.
QString withoutSmallMarks(QString text)
{
    static const QRegularExpression rule(uR"(^(?:-{3,}|\*{3,}|_{3,})\h*(?:\n\s*|\z))"_s,
                                         QRegularExpression::MultilineOption);
    static const QRegularExpression bullet(uR"(^(\h*)\*(?=\h))"_s, QRegularExpression::MultilineOption);
    static const QRegularExpression italic(uR"((?<![\w*/\\])\*(?![\s*/])([^*\n]*[^\s*/])\*(?![\w*/]))"_s,
                                           QRegularExpression::UseUnicodePropertiesOption);
    return text.remove(rule).replace(bullet, uR"(\1-)"_s).replace(italic, uR"(\1)"_s);
}

/// "4,000 euros[^1]" becomes "4,000 euros¹", and its note "[^1]: Including VAT" becomes "¹ Including VAT."
QString withFootnoteNumbers(QString text)
{
    constexpr QStringView numbers = u"¹²³⁴⁵⁶⁷⁸⁹";
    for (qsizetype i = 0; i < numbers.size() && text.contains(u"\n[^%1]: "_s.arg(i + 1)); ++i) {
        const QString mark = u"[^%1]"_s.arg(i + 1);
        text.replace(u'\n' + mark + u':', u'\n' + numbers[i]).replace(mark, numbers[i]);
    }
    return text;
}

bool hasMarks(const QString& text)
{
    return text.contains(boldText) || text.contains(heading);
}

/// Whether the user has asked for Markdown, or uses it already.
bool isMarkdownWanted(const QString& text, const Transcript& transcript)
{
    const QString request = transcript.text + u"\n\n"_s + transcript.instructions;
    return request.contains("markdown"_L1, Qt::CaseInsensitive) || text.contains("```"_L1) ||
           hasMarks(request + u"\n\n"_s + transcript.selection.text);
}

bool isForDocument(const Transcript& transcript, const FormattingContext& context)
{
    static const QRegularExpression markup(uR"(\.(?:org|rst|adoc|asciidoc|mdx|mkd|[qr]md|wiki|tex)$)"_s,
                                           QRegularExpression::CaseInsensitiveOption);
    const bool isUnknownPage = transcript.target && isBrowser(*transcript.target);
    return context.appType.kind == TextFormat::email ||
           (context.appType.kind == TextFormat::defaultFormat && !isUnknownPage && !context.fileName.contains(markup) &&
            context.programmingLanguage == ProgrammingLanguage::unknown);
}
} // namespace

QString withoutMarkdown(const QString& text, const Transcript& transcript, const FormattingContext& context)
{
    const QString withNumbers = withFootnoteNumbers(text);
    const bool hasMarkdown = hasMarks(text) || withNumbers != text;
    if (!hasMarkdown || isMarkdownWanted(text, transcript) || !isForDocument(transcript, context))
        return text;
    if (text.contains(u'|')) // may have a table, and then everything is pasted as formatted text
        return withNumbers;
    return withoutSmallMarks(QString(withNumbers).replace(boldText, uR"(\2)"_s).remove(heading));
}
