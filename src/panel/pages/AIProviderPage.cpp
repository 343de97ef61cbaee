#include "ai/usage/UsageDashboardWindowController.h"
#include "panel/MenuBarPopover.h"
#include "panel/pages/Pages.h"
#include "panel/pages/SettingsPage.h"
#include "panel/provider/AIProviderConfigView.h"
#include "ui/HoverButton.h"
#include "ui/Symbol.h"

namespace {
QWidget* newUsageDashboardButton()
{
    auto* button = new HoverButton(qtTrId("usage.title"));
    button->setIcon(icon(Symbol::chart));
    button->setFixedHeight(Theme::step * 12);
    QObject::connect(button, &HoverButton::clicked, button, [] {
        MenuBarPopover::shared().close();
        UsageDashboardWindowController::shared().showWindow();
    });
    return button;
}
} // namespace

QWidget* newAIProviderPage()
{
    return SettingsPage::page({
        new AIProviderConfigView(AIProviderConfigView::Storage::primary()),
        newUsageDashboardButton(),
    });
}
