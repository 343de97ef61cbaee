#include "chat/ChatController.h"
#include "commands/window/CustomCommandsWindowController.h"
#include "organizer/DirectoryOrganizerController.h"
#include "panel/MenuBarPopover.h"
#include "panel/pages/Pages.h"
#include "panel/pages/SettingsPage.h"
#include "wizard/CodeGenerationController.h"

#include <QGridLayout>

namespace {

struct BuiltInAction
{
    const char* title; ///< the text's id
    Symbol icon;
    void (*run)(const std::optional<Application>& target);
};

constexpr BuiltInAction builtInActions[] = {
    {QT_TRID_NOOP("quickActions.askAI"), Symbol::chat, [](const auto&) { ChatController::shared().showNewChat(); }},
    {QT_TRID_NOOP("quickActions.createScript"), Symbol::terminal,
     [](const auto&) { CodeGenerationController::shared().showCodeGenerationWindow(); }},
    {QT_TRID_NOOP("quickActions.organizeDirectory"), Symbol::folder,
     [](const auto&) { DirectoryOrganizerController::shared().startOrganize(); }},
};

QGridLayout* newTwoColumns()
{
    auto* grid = new QGridLayout(new QWidget);
    grid->setContentsMargins({});
    grid->setSpacing(Theme::step * 3);
    grid->setColumnStretch(0, 1);
    grid->setColumnStretch(1, 1);
    return grid;
}

QWidget* newButton(Symbol symbol, const QString& title, MenuBarPopover::QuickAction action)
{
    QWidget* button = SettingsPage::largeButton(
        symbol, title, [action = std::move(action)] { MenuBarPopover::shared().executeQuickAction(action); });
    button->setSizePolicy(QSizePolicy::Ignored, QSizePolicy::Fixed); // a long title doesn't widen its column
    return button;
}

QWidget* createQuickActionsSection()
{
    QGridLayout* grid = newTwoColumns();
    constexpr int count = std::size(builtInActions);
    for (int i = 0; i < count; ++i) {
        const auto& [title, symbol, run] = builtInActions[i];
        const bool isAlone = i == count - 1 && i % 2 == 0;
        grid->addWidget(newButton(symbol, qtTrId(title), run), i / 2, i % 2, 1, isAlone ? 2 : 1);
    }
    return grid->parentWidget();
}

} // namespace

QWidget* newQuickActionsPage()
{
    return SettingsPage::page({
        createQuickActionsSection(),
        SettingsPage::action(Symbol::command, qtTrId("customCommands.windowTitle"),
                             [] { CustomCommandsWindowController::shared().showWindow(); }),
    });
}
