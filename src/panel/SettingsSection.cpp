#include "panel/SettingsSection.h"

#include "panel/pages/Pages.h"

namespace {
constexpr SettingsSection sections[] = {
    {QT_TRID_NOOP("settings.section.aiProvider"), Symbol::brain, newAIProviderPage},
    {QT_TRID_NOOP("settings.section.judgment"), Symbol::judge, newJudgmentPage},
    {QT_TRID_NOOP("settings.section.system"), Symbol::settings, newSystemPage},
};
} // namespace

std::span<const SettingsSection> settingsSections()
{
    return sections;
}
