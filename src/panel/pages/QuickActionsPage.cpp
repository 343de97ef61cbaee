/*
 * Lays out two grids of buttons, one for fixed actions and one for the user's own commands. Both
 * use newButton(), which hands the action to the popover to run. The fixed grid is filled once
 * from a table, while the other is emptied and filled again whenever the commands change. The
 * helpers pass the grid around, and its parent widget is what finally goes into the page.
 */
#include "chat/ChatController.h"
#include "commands/CustomCommandManager.h"
#include "commands/window/CustomCommandsWindowController.h"
#include "organizer/DirectoryOrganizerController.h"
#include "panel/MenuBarPopover.h"
#include "panel/pages/Pages.h"
#include "panel/pages/SettingsPage.h"
#include "quickactions/QuickActions.h"
#include "wizard/CodeGenerationController.h"

#include <QGridLayout>

namespace {

// A plain function pointer allows a constant table. The lambdas in it therefore can't capture
// anything, and those that don't need the target app ignore it.
struct BuiltInAction
{
    const char* title; ///< the ID of the title's text
    Symbol icon;
    void (*run)(const std::optional<Application>& target);
};

constexpr BuiltInAction builtInActions[] = {
    {QT_TRID_NOOP("quickActions.askAI"), Symbol::chat, [](const auto&) { ChatController::shared().showNewChat(); }},
    {QT_TRID_NOOP("quickActions.createReadme"), Symbol::document, QuickActions::createReadme},
    {QT_TRID_NOOP("quickActions.createScript"), Symbol::terminal,
     [](const auto&) { CodeGenerationController::shared().showCodeGenerationWindow(); }},
    {QT_TRID_NOOP("quickActions.explainCode"), Symbol::search, QuickActions::explainCode},
    {QT_TRID_NOOP("quickActions.fixCode"), Symbol::repair, QuickActions::fixCode},
    {QT_TRID_NOOP("quickActions.translate"), Symbol::globe, QuickActions::translate},
    {QT_TRID_NOOP("quickActions.organizeDirectory"), Symbol::folder,
     [](const auto&) { DirectoryOrganizerController::shared().startOrganize(); }},
};

// The grid belongs to a new widget without a parent, so the caller has to place
// grid->parentWidget() in a page.
QGridLayout* newTwoColumns()
{
    auto* grid = new QGridLayout(new QWidget);
    grid->setSpacing(Theme::step * 3);
    grid->setColumnStretch(0, 1);
    grid->setColumnStretch(1, 1);
    return grid;
}

QWidget* newButton(Symbol symbol, const QString& title, MenuBarPopover::QuickAction action)
{
    QWidget* button = SettingsPage::largeButton(
        symbol, title, [action = std::move(action)] { MenuBarPopover::shared().executeQuickAction(action); });
    button->setSizePolicy(QSizePolicy::Ignored, QSizePolicy::Fixed); // otherwise, a long title would widen its column
    return button;
}

QWidget* createQuickActionsSection()
{
    QGridLayout* grid = newTwoColumns();
    constexpr int count = std::size(builtInActions);
    for (int i = 0; i < count; ++i) {
        const auto& [title, symbol, run] = builtInActions[i];
        // An odd number of actions leaves the last one alone in its row, so it spans both columns.
        // With seven, the last index is 6: row 3, column 0, two columns wide. An eighth would go
        // to column 1, and nothing would span.
        const bool isAlone = i == count - 1 && i % 2 == 0;
        grid->addWidget(newButton(symbol, qtTrId(title), run), i / 2, i % 2, 1, isAlone ? 2 : 1);
    }
    return grid->parentWidget();
}

void fillWithCommands(QGridLayout* grid)
{
    constexpr int maxButtons = 4;
    // Deleting a widget also takes its item out of the layout, so the count falls and index 0 is
    // always the next one. This works because the grid contains only widgets, including the empty
    // filler added below.
    while (grid->count() > 0)
        delete grid->itemAt(0)->widget();
    for (const CustomVoiceCommand& command : CustomCommandManager::shared().enabledCommands()) {
        // The position comes from the buttons added so far and not from the command's place in the
        // list, so skipped commands leave no gaps. The third button, for instance, has index 2 and
        // goes to row 1, column 0. After four buttons, the rest are skipped.
        const int i = grid->count();
        if (command.isBuiltIn || command.needsWords() || i == maxButtons)
            continue;
        // A single "&" would underline the next letter.
        const QString title = command.displayName().replace(u'&', QStringLiteral("&&"));
        // bind_front stores a copy of the command, so the button doesn't depend on the list in
        // this loop.
        grid->addWidget(newButton(Symbol::command, title, std::bind_front(QuickActions::runCustomCommand, command)),
                        i / 2, i % 2);
    }
    if (grid->count() == 1)
        grid->addWidget(new QWidget, 0, 1); // without it, the grid would leave out the space between the columns
}

QWidget* createCustomCommandsSection()
{
    QGridLayout* grid = newTwoColumns();
    fillWithCommands(grid);
    // The grid is the context, so no update arrives after the page and its grid are gone.
    QObject::connect(&CustomCommandManager::shared(), &CustomCommandManager::customCommandsChanged, grid,
                     [grid] { fillWithCommands(grid); });
    QWidget* section =
        SettingsPage::page({SettingsPage::action(Symbol::command, qtTrId("customCommands.windowTitle"),
                                                 [] { CustomCommandsWindowController::shared().showWindow(); }),
                            grid->parentWidget()});
    // Replaces the wider spacing of a page, so that the button above is as far from the grid as
    // the commands are from each other.
    section->layout()->setSpacing(grid->spacing());
    return section;
}

} // namespace

QWidget* newQuickActionsPage()
{
    return SettingsPage::page({createQuickActionsSection(), createCustomCommandsSection()});
}
