#include "codegen/request/OrderedLanguage.h"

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

/// What an order calls the script itself, in many languages.
const QString script = u"(?:s[ck]ript|program|скрипт|スクリプト|脚本|스크립트)\\w*"_s;

/// Where it names the script's own language, `%1` being any name. "A script that counts Python files" doesn't.
const QString places[] = {
    // "a Bash script", "Pythonskript"; several are others
    uR"((?<![\p{Latin}\d_-])(%1)[\s-]*)"_s + script + uR"((?!\w)(?<!s|skripte|skripten))"_s,
    script + uR"(\s+(?:\w\w\s+)?(%1)(?![\w+#-]))"_s, // "a script in Bash", "un script Bash"
    uR"(\b[ei][mn] (%1)[,;](?!\s*(?:%1)\b))"_s,      // "do it in Python, ...", "en Python", "em Python"
    // at the end; what may mean something else only behind "in", "en" or "em"
    uR"((?<![\w-])(?!(?<!\b[ei][mn] )(?:c|ruby|shell|swift)(?![\w+]))(%1)\W*$)"_s,
};
} // namespace

std::optional<ScriptLanguage> orderedLanguage(const QString& order)
{
    QStringList names;
    for (const QString& name : languagesByName().keys())
        names.prepend(QRegularExpression::escape(name)); // "c++" before "c"
    for (const QString& place : places) {
        const QRegularExpression mention(place.arg(names.join(u'|')), options);
        if (const QRegularExpressionMatch match = mention.match(order); match.hasMatch())
            return languagesByName()[match.captured(1).toLower()];
    }
    return {};
}
