#include "base/text/TextTemplateFilter.h"

#include <QRegularExpression>

using namespace Qt::StringLiterals;

namespace {
/// Adds the escapes that nearly all languages share. `special` lists the other characters that need a backslash.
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
            result += u"\\u%1"_s.arg(uint(character.unicode()), 4, 16, QChar(u'0'));
        else
            result += character;
    }
    return result;
}

/// Replaces line breaks and other control characters with spaces.
QString oneLine(QString text)
{
    static const QRegularExpression controls(uR"([\p{Cc}\p{Zl}\p{Zp}]+)"_s);
    return text.replace(controls, u" "_s);
}

/// For use after // and inside /* */, even if comments can be nested.
QString comment(const QString& text)
{
    return oneLine(text).replace(u"*/"_s, u"* /"_s).replace(u"/*"_s, u"/ *"_s);
}

QString markup(const QString& text)
{
    return text.toHtmlEscaped().replace(u'\'', u"&#39;"_s);
}

/// For use inside all three kinds of quotation marks, even in a script element.
QString js(const QString& text)
{
    return withBackslashes(text, u"'\"`").replace(u"${"_s, u"\\${"_s).replace(u"</"_s, u"<\\/"_s);
}

/// Adds quotation marks, but only if YAML would misunderstand the text without them.
QString yaml(const QString& text)
{
    static const QRegularExpression plain(
        uR"(\A(?!(true|false|null|yes|no|on|off)\z)\p{L}[\p{L}\p{N} _.,'()-]*(?<! )\z)"_s,
        QRegularExpression::CaseInsensitiveOption);
    return text.contains(plain) ? text : QString(u'"' + withBackslashes(text, u"\"") + u'"');
}

constexpr std::pair<QStringView, TextTemplateFilter> filters[] = {
    {u"androidXml", [](const QString& text) { return withBackslashes(text, u"'\"@?").toHtmlEscaped(); }},
    {u"comment", comment},
    {u"dart", [](const QString& text) { return withBackslashes(text, u"'\"$"); }},
    {u"html", markup},
    {u"js", js},
    {u"json", [](const QString& text) { return withBackslashes(text, u"\""); }},
    {u"jsx", [](const QString& text) { return markup(text).replace(u'{', u"&#123;"_s).replace(u'}', u"&#125;"_s); }},
    {u"kotlin", [](const QString& text) { return withBackslashes(text, u"\"$"); }},
    {u"python", [](const QString& text) { return withBackslashes(text, u"'\""); }},
    {u"shell", [](const QString& text) { return QString(text).replace(u'\'', u"'\\''"_s); }},
    {u"swift", [](const QString& text) { return withBackslashes(oneLine(text), u"\""); }},
    {u"xml", [](const QString& text) { return markup(oneLine(text)); }},
    {u"yaml", yaml},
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
