#include "ai/CurrentAIService.h"
#include "ai/ModelChoices.h"
#include "ai/usage/UsageDashboardWindowController.h"
#include "panel/pages/Pages.h"
#include "panel/pages/SettingsPage.h"
#include "panel/provider/AIProviderConfigView.h"
#include "ui/Label.h"

namespace {
/// Texts then go to another vendor than the chosen one, and the user has to know.
QWidget* newStandInNote()
{
    auto* note = new Label({}, Theme::Text::caption);
    const auto show = [note] {
        const AIProvider answering = CurrentAIService::shared().get()->provider();
        note->setText(qtTrId("settings.provider.standIn").arg(info(answering).displayName));
        note->setVisible(CurrentAIService::shared().isAvailable() && answering != ModelChoices::current().provider);
    };
    show();
    QObject::connect(&CurrentAIService::shared(), &CurrentAIService::changed, note, show);
    return note;
}
} // namespace

QWidget* newAIProviderPage()
{
    return SettingsPage::page({
        new AIProviderConfigView(AIProviderConfigView::Storage::primary()),
        newStandInNote(),
        SettingsPage::action(Symbol::chart, qtTrId("usage.title"),
                             [] { UsageDashboardWindowController::shared().showWindow(); }),
    });
}
