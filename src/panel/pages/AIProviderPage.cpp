#include "ai/usage/UsageDashboardWindowController.h"
#include "panel/pages/Pages.h"
#include "panel/pages/SettingsPage.h"
#include "panel/provider/AIProviderConfigView.h"

QWidget* newAIProviderPage()
{
    return SettingsPage::page({
        new AIProviderConfigView(AIProviderConfigView::Storage::primary()),
        SettingsPage::action(Symbol::chart, qtTrId("usage.title"),
                             [] { UsageDashboardWindowController::shared().showWindow(); }),
    });
}
