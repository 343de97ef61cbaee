/*
 * Looks up a filter by name that escapes a text for insertion into a quoted string or markup of
 * another language. An unknown name gives a null pointer, so check the result before calling it.
 */
#include "base/TextTemplateFilter.h"

using namespace Qt::StringLiterals;

namespace {
/// The escapes that nearly all languages share; `special` holds what else needs a backslash.
QString withBackslashes(const QString& text, QStringView special)
{
    QString result;
    result.reserve(text.size());
    for (const QChar character : text) {
        if (character == u'\n')
            result += u"\\n";
        else if (character == u'\\' || special.contains(character))
            result += u'\\' + character;
        else if (character < u' ')
            result += u"\\u%1"_s.arg(character.unicode(), 4, 16, QChar(u'0'));
        else
            result += character;
    }
    return result;
}

// In "js", `${` is escaped last, since `withBackslashes` would double a backslash added before.
// The "shell" filter only fits between single quotes: it's becomes it'\''s, which closes the
// quotes, adds an escaped one and opens them again.
constexpr std::pair<QStringView, TextTemplateFilter> filters[] = {
    {u"html", [](const QString& text) { return text.toHtmlEscaped().replace(u'\'', u"&#39;"_s); }},
    {u"js", [](const QString& text) { return withBackslashes(text, u"'\"`").replace(u"${"_s, u"\\${"_s); }},
    {u"json", [](const QString& text) { return withBackslashes(text, u"\""); }},
    {u"python", [](const QString& text) { return withBackslashes(text, u"'\""); }},
    {u"shell", [](const QString& text) { return QString(text).replace(u'\'', u"'\\''"_s); }},
};
} // namespace

TextTemplateFilter textTemplateFilter(QStringView name)
{
    for (const auto& [known, filter] : filters) {
        if (known == name)
            return filter;
    }
    return nullptr;
}
