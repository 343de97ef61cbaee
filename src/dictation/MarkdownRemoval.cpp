#include "dictation/MarkdownRemoval.h"

#include "dictation/TargetContext.h"
#include "platform/KnownPages.h"

#include <QRegularExpression>

using namespace Qt::StringLiterals;

namespace {
/// "**Decisions**" and "- **Tom:** brings cake", but not "2 ** 3", "f(**a, **b)", "src/**/test/**", or "Price**"
const QRegularExpression& boldText()
{
    static const QRegularExpression bold(uR"((?<![\w*/\\])(\*{2,3})(?![\s*/])([^\n]*?[^\s*/])\1(?![\w*/]))"_s);
    return bold;
}

/// "## Decisions", and "# Minutes" above a blank line. A single # may also be a comment, or mean a number.
const QRegularExpression& heading()
{
    static const QRegularExpression heading(uR"(^(?:#{2,6}|#(?=[^\n]*(?:\n\h*\n|\n##|\n?\z)))\h+(?![\s\p{Ll}]))"_s,
                                            QRegularExpression::MultilineOption |
                                                QRegularExpression::UseUnicodePropertiesOption);
    return heading;
}

bool hasMarks(const QString& text)
{
    return text.contains(boldText()) || text.contains(heading());
}

bool isForDocument(const Transcript& transcript)
{
    static const QRegularExpression markup(uR"(\.(?:org|rst|adoc|asciidoc|mdx|mkd|[qr]md|wiki|tex)$)"_s,
                                           QRegularExpression::CaseInsensitiveOption);
    const FormattingContext context = createFormattingContext(transcript.target, {});
    const bool isUnknownPage = transcript.target && isBrowser(*transcript.target);
    return context.appType.kind == TextFormat::email ||
           (context.appType.kind == TextFormat::defaultFormat && !isUnknownPage && !context.fileName.contains(markup) &&
            context.programmingLanguage == ProgrammingLanguage::unknown);
}
} // namespace

QString withoutMarkdown(const QString& text, const Transcript& transcript)
{
    const bool mayHaveTable = text.contains(u'|');
    const QString request = transcript.text + u"\n\n"_s + transcript.instructions;
    const bool isMeant = request.contains("markdown"_L1, Qt::CaseInsensitive) || text.contains("```"_L1);
    if (!hasMarks(text) || mayHaveTable || isMeant || hasMarks(request + u"\n\n"_s + transcript.selection.text) ||
        !isForDocument(transcript))
        return text;
    return QString(text).replace(boldText(), uR"(\2)"_s).remove(heading());
}
