#include "wizard/groups/TemplateInference.h"

#include <algorithm>
#include <QList>

namespace {
/// In the order of WebTemplate.
constexpr QStringView keywords[] = {
    u"admin,dashboard,crud,management,panel,inventory,crm,employee,user management",
    u"task,kanban,board,project,todo,sprint,agile,scrum,workflow,ticket,issue",
    u"blog,cms,content,article,post,publish,news,magazine,documentation,wiki",
    u"shop,store,ecommerce,e-commerce,product,cart,checkout,order,catalog,marketplace,sell"};
} // namespace

WebTemplate inferTemplate(const QString& description)
{
    const auto score = [text = description.toLower()](QStringView list) {
        return std::ranges::count_if(list.split(u','), [&](QStringView keyword) { return text.contains(keyword); });
    };
    return WebTemplate(std::ranges::max_element(keywords, {}, score) - keywords);
}
