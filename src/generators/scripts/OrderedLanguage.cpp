#include "generators/scripts/OrderedLanguage.h"

#include <QMap>
#include <QRegularExpression>

using namespace Qt::StringLiterals;

namespace {
constexpr auto options = QRegularExpression::CaseInsensitiveOption | QRegularExpression::UseUnicodePropertiesOption;

/// The languages by their names in small letters, also as a speech recogniser writes them.
const QMap<QString, ScriptLanguage>& languagesByName()
{
    static const QMap<QString, ScriptLanguage> languages = [] {
        QMap<QString, ScriptLanguage> names = {{u"apple script"_s, ScriptLanguage::applescript},
                                               {u"java script"_s, ScriptLanguage::javascript},
                                               {u"node.js"_s, ScriptLanguage::javascript},
                                               {u"power shell"_s, ScriptLanguage::powershell},
                                               {u"shell"_s, ScriptLanguage::bash}};
        for (size_t i = 0; i < std::size(optionNames<ScriptLanguage>); ++i)
            names[displayName(ScriptLanguage(i)).toString().toLower()] = ScriptLanguage(i);
        return names;
    }();
    return languages;
}

/// In the order in which the text mentions them. `%1` in the pattern stands for any name.
QList<ScriptLanguage> languagesIn(const QString& text, const QString& pattern)
{
    QStringList names;
    for (const QString& name : languagesByName().keys())
        names.prepend(QRegularExpression::escape(name)); // "c++" before "c"
    const QRegularExpression mention(pattern.arg(names.join(u'|')), options);
    QList<ScriptLanguage> found;
    for (const QRegularExpressionMatch& match : mention.globalMatch(text))
        found << languagesByName()[match.captured(1).toLower()];
    return found;
}
} // namespace

std::optional<ScriptLanguage> orderedLanguage(const QString& order)
{
    // "A Bash script that counts Python files".
    if (const auto own = languagesIn(order, uR"((?<![\w-])(%1)[\s-]+(?:s[ck]ript|program))"_s); !own.isEmpty())
        return own.first();
    // These names also mean other things.
    const auto named = languagesIn(order, uR"((?<![\w-])(?!(?:c|ruby|shell|swift)(?![\w+]))(%1)(?![\w+#-]))"_s);
    return !named.isEmpty() && named.count(named.first()) == named.size() ? std::optional(named.first()) : std::nullopt;
}
