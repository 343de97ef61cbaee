#include "panel/SettingsSection.h"

#include "panel/pages/Pages.h"

#include <algorithm>

namespace {
/// The two that most people need come first. The others are in alphabetical order.
constexpr SettingsSection sections[] = {
    {QT_TRID_NOOP("settings.section.quickActions"), Symbol::lightning, newQuickActionsPage},
    {QT_TRID_NOOP("settings.section.aiProvider"), Symbol::brain, newAIProviderPage},
    {QT_TRID_NOOP("settings.section.automation"), Symbol::automation, newAutomationPage},
    {QT_TRID_NOOP("settings.section.clipboard"), Symbol::clipboard, newClipboardPage},
    {QT_TRID_NOOP("settings.section.knowledge"), Symbol::knowledge, newKnowledgePage},
    {QT_TRID_NOOP("llmHost.title"), Symbol::broadcast, newLLMHostPage},
    {QT_TRID_NOOP("settings.section.judgment"), Symbol::judge, newJudgmentPage},
    {QT_TRID_NOOP("settings.section.mcpServers"), Symbol::server, newMCPServersPage},
    {QT_TRID_NOOP("settings.section.system"), Symbol::settings, newSystemPage},
    {QT_TRID_NOOP("userMemory.sectionTitle"), Symbol::person, newUserMemoryPage},
    {QT_TRID_NOOP("settings.section.writingCoach"), Symbol::writing, newWritingCoachPage},
};
} // namespace

std::span<const SettingsSection> settingsSections()
{
    return sections;
}

int modelSectionIndex()
{
    const auto choosesModel = [](const SettingsSection& section) { return section.newPage == newAIProviderPage; };
    return int(std::ranges::find_if(sections, choosesModel) - std::begin(sections));
}
