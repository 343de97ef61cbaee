/*
 * Picks the topics whose keywords occur in the purpose and fills the language's guidance template
 * with the result. The template gets one flag for each topic, true or false, and decides itself
 * what to show for it.
 */
#include "generators/scripts/ScriptGuidance.h"

#include "generators/Templates.h"

#include <algorithm>

using namespace Qt::StringLiterals;

namespace {
/// A language's guidance has sections for some of these topics. Keywords also match inside a word.
constexpr struct
{
    QStringView name;
    // Separated by spaces, so a keyword can't be a phrase. They must be in small letters, because
    // the purpose is converted to small letters before the search.
    QStringView keywords;
} topics[] = {{u"files", u"file directory folder"},
              {u"finder", u"finder file folder"},
              {u"dialogs", u"notification alert dialog"},
              {u"browser", u"safari browser web"},
              {u"mail", u"mail"},
              {u"backup", u"backup"},
              {u"installation", u"install setup"},
              {u"automation", u"cron schedule automate"},
              {u"strings", u"string text parse"},
              {u"processes", u"process run execute command"},
              {u"memory", u"memory dynamic allocat"},
              {u"classes", u"class object oop"},
              {u"containers", u"vector list array collection"},
              {u"collections", u"array list collection"},
              {u"propertyLists", u"json plist data"},
              {u"json", u"json parse data"},
              {u"network", u"network http url download"}};
} // namespace

QString ScriptGuidance::getFrameworkGuidance(ScriptLanguage language, const QString& purpose)
{
    const auto isMentioned = [text = purpose.toLower()](QStringView keyword) { return text.contains(keyword); };
    QJsonObject mentions;
    // One word can turn on several topics: "folder" sets both "files" and "finder". Parts of words
    // count too, so "email" sets "mail" and "allocation" sets "memory".
    for (const auto& [name, keywords] : topics)
        mentions[name] = std::ranges::any_of(keywords.split(u' '), isMentioned);
    const QString path = u"scripts/guidance/%1.txt"_s.arg(caseName(language));
    return fillTemplate(path, {{u"mentions"_s, mentions}});
}
