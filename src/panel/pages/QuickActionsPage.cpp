#include "chat/ChatController.h"
#include "commands/window/CustomCommandsWindowController.h"
#include "panel/pages/Pages.h"
#include "panel/pages/SettingsPage.h"
#include "wizard/CodeGenerationController.h"

QWidget* newQuickActionsPage()
{
    return SettingsPage::page({
        SettingsPage::action(Symbol::chat, qtTrId("quickActions.askAI"),
                             [] { ChatController::shared().showNewChat(); }),
        SettingsPage::action(Symbol::terminal, qtTrId("quickActions.createScript"),
                             [] { CodeGenerationController::shared().showCodeGenerationWindow(); }),
        SettingsPage::action(Symbol::command, qtTrId("customCommands.windowTitle"),
                             [] { CustomCommandsWindowController::shared().showWindow(); }),
    });
}
