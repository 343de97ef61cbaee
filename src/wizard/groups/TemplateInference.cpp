/*
 * Guesses a web template by counting how many of each template's keywords occur in the lowercase
 * description.
 */
#include "wizard/groups/TemplateInference.h"

#include "base/EnumTable.h"

#include <algorithm>
#include <QList>

namespace {
constexpr auto keywords = enumTable<WebTemplate, QStringView>({
    {WebTemplate::adminCrud, u"admin,dashboard,crud,management,panel,inventory,crm,employee,user management"},
    {WebTemplate::taskKanban, u"task,kanban,board,project,todo,sprint,agile,scrum,workflow,ticket,issue"},
    {WebTemplate::blogCms, u"blog,cms,content,article,post,publish,news,magazine,documentation,wiki"},
    {WebTemplate::ecommerce, u"shop,store,ecommerce,e-commerce,product,cart,checkout,order,catalog,marketplace,sell"},
});
} // namespace

WebTemplate inferTemplate(const QString& description)
{
    // Keywords also match inside longer words: "Shopping cart" contains "shop" and "cart", which
    // gives ecommerce a score of 2 and the others 0.
    const auto score = [text = description.toLower()](QStringView list) {
        return std::ranges::count_if(list.split(u','), [&](QStringView keyword) { return text.contains(keyword); });
    };
    // The position in the table becomes the enum value, so the rows have to follow the order of
    // WebTemplate. If no keyword matches, all scores are 0 and the first row wins.
    return WebTemplate(std::ranges::max_element(keywords, {}, score) - keywords.begin());
}
