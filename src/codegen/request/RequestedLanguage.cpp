#include "codegen/request/RequestedLanguage.h"

#include <QMap>
#include <QRegularExpression>

using namespace Qt::StringLiterals;

namespace {
constexpr auto options = QRegularExpression::CaseInsensitiveOption | QRegularExpression::UseUnicodePropertiesOption;

/// The languages by their names in lowercase, including what speech recognition makes of them.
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

/// Words for the script itself, in many languages.
const QString script = u"(?:s[ck]ript|program|скрипт|スクリプト|脚本|스크립트)\\w*"_s;

/// Where a request names the script's own language (`%1`). "A script that counts Python files" doesn't match.
const QString places[] = {
    uR"((?<![\p{Latin}\d_-])(%1)[\s-]*)"_s + script,               // "a Bash script", "Pythonskript"
    script + uR"(\s+(?:\w\w\s+)?(%1)(?![\w+#-]))"_s,               // "a script in Bash", "un script Bash"
    uR"((?<![\w-])(?!(?:c|ruby|shell|swift)(?![\w+]))(%1)\W*$)"_s, // at the end, unless the name is ambiguous
};

QRegularExpression mention(const QString& place)
{
    QStringList names;
    for (const QString& name : languagesByName().keys())
        names.prepend(QRegularExpression::escape(name)); // "c++" before "c"
    return QRegularExpression(place.arg(names.join(u'|')), options);
}
} // namespace

std::optional<ScriptLanguage> requestedLanguage(const QString& request)
{
    for (const QString& place : places) {
        if (const QRegularExpressionMatch match = mention(place).match(request); match.hasMatch())
            return languagesByName()[match.captured(1).toLower()];
    }
    return {};
}
