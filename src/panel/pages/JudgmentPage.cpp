/*
 * Builds the page for the judge: a main switch, its provider and one switch for each kind of task.
 * The provider view is the same class as on the AI provider page but works on the judge's storage,
 * so the two choices are separate. The switches are bound directly to their settings, and those
 * for the tasks stay usable while the main one is off, so they can be set beforehand.
 */
#include "config/Settings.h"
#include "panel/pages/Pages.h"
#include "panel/pages/SettingsPage.h"
#include "panel/provider/AIProviderConfigView.h"
#include "panel/rows/BoundRows.h"
#include "ui/labels/Label.h"

using namespace BoundRows;

QWidget* newJudgmentPage()
{
    Settings& settings = Settings::shared();
    return SettingsPage::page({
        SettingsPage::text(qtTrId("judge.description")),
        SettingsPage::card({switchRow(Symbol::switches, qtTrId("judge.enableTitle"), settings.judgeEnabled)}),
        new AIProviderConfigView(AIProviderConfigView::Storage::judge()),
        SettingsPage::section(
            qtTrId("judge.pathsHeader"),
            {
                switchRow(Symbol::writing, qtTrId("judge.pathRewrite"), settings.judgePathRewrite),
                switchRow(Symbol::chat, qtTrId("judge.pathChat"), settings.judgePathChat),
                switchRow(Symbol::code, qtTrId("judge.pathCodeGen"), settings.judgePathCodeGen),
                switchRow(Symbol::folder, qtTrId("judge.pathOrganizer"), settings.judgePathOrganizer),
                switchRow(Symbol::image, qtTrId("judge.pathScreenshot"), settings.judgePathScreenshot),
            }),
        new Label(qtTrId("judge.costNote"), Theme::Text::caption),
    });
}
