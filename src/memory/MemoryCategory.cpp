/*
 * Converts memory categories to raw names and display texts, and raw names back to categories,
 * using a single table. The value of a category is the index of its row, so one direction indexes
 * the table and the other turns a row's position into a category.
 */
#include "memory/MemoryCategory.h"

#include "base/EnumTable.h"

#include <algorithm>

namespace {
struct Names
{
    MemoryCategory category;
    QStringView rawValue;
    const char* textId;
};

constexpr Names categories[] = {
    {MemoryCategory::writingStyle, u"writingStyle", QT_TRID_NOOP("memory.category.writingStyle")},
    {MemoryCategory::emailSignature, u"emailSignature", QT_TRID_NOOP("memory.category.emailSignature")},
    {MemoryCategory::greeting, u"greeting", QT_TRID_NOOP("memory.category.greeting")},
    {MemoryCategory::techStack, u"techStack", QT_TRID_NOOP("memory.category.techStack")},
    {MemoryCategory::preference, u"preference", QT_TRID_NOOP("memory.category.preference")},
    {MemoryCategory::contactName, u"contactName", QT_TRID_NOOP("memory.category.contactName")},
    {MemoryCategory::terminology, u"terminology", QT_TRID_NOOP("memory.category.terminology")},
    {MemoryCategory::workflow, u"workflow", QT_TRID_NOOP("memory.category.workflow")},
};
// If a row were out of place, lookups by index would return the names of another category. A new
// category needs its row at the same position as in the enum.
static_assert(isInEnumOrder(categories, &Names::category));
} // namespace

QString rawValue(MemoryCategory category)
{
    return categories[int(category)].rawValue.toString();
}

std::optional<MemoryCategory> memoryCategoryFrom(QStringView rawValue)
{
    const auto found = std::ranges::find(categories, rawValue, &Names::rawValue);
    // "techStack" is found at index 3, the value of its enumerator. The comparison is exact, so
    // "TechStack" returns nothing.
    return found == std::end(categories) ? std::nullopt : std::optional(MemoryCategory(found - categories));
}

QString displayName(MemoryCategory category)
{
    return qtTrId(categories[int(category)].textId);
}
