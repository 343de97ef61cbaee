#include "memory/MemoryCategory.h"

#include <algorithm>

namespace {
struct Names
{
    QStringView rawValue;
    const char* textId;
};

/// In the order of the enumeration.
constexpr Names categories[] = {
    {u"writingStyle", QT_TRID_NOOP("memory.category.writingStyle")},
    {u"emailSignature", QT_TRID_NOOP("memory.category.emailSignature")},
    {u"greeting", QT_TRID_NOOP("memory.category.greeting")},
    {u"techStack", QT_TRID_NOOP("memory.category.techStack")},
    {u"preference", QT_TRID_NOOP("memory.category.preference")},
    {u"contactName", QT_TRID_NOOP("memory.category.contactName")},
    {u"terminology", QT_TRID_NOOP("memory.category.terminology")},
    {u"workflow", QT_TRID_NOOP("memory.category.workflow")},
};
} // namespace

QString rawValue(MemoryCategory category)
{
    return categories[int(category)].rawValue.toString();
}

std::optional<MemoryCategory> memoryCategoryFrom(QStringView rawValue)
{
    const auto found = std::ranges::find(categories, rawValue, &Names::rawValue);
    return found == std::end(categories) ? std::nullopt : std::optional(MemoryCategory(found - categories));
}

QString displayName(MemoryCategory category)
{
    return qtTrId(categories[int(category)].textId);
}
