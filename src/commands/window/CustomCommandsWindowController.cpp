/*
 * Ties a list of commands and an editing form to the store that holds the commands. Edits go from
 * the form to the store and moves go from the list to the store, whose change signal comes back
 * through the event loop and refills the list with the selection kept. showSelection() is where
 * these paths meet: it fills or clears the form and tells the buttons whether there is a command.
 * The buttons rely on the order of their connections, so that the form finishes its edits before
 * an action reads the store.
 */
#include "commands/window/CustomCommandsWindowController.h"

#include "commands/CustomCommandManager.h"
#include "commands/window/CommandEditorView.h"
#include "commands/window/CommandListView.h"
#include "commands/window/PackageDialogs.h"
#include "ui/controls/IconButton.h"
#include "ui/labels/StoreNotice.h"
#include "ui/windows/Alert.h"

#include <QMenu>
#include <QSplitter>
#include <QVBoxLayout>

using namespace Qt::StringLiterals;

CustomCommandsWindowController& CustomCommandsWindowController::shared()
{
    // Created on the first call and not deleted, so the reference stays valid until the process
    // ends.
    static auto* const instance = new CustomCommandsWindowController(CustomCommandManager::shared());
    return *instance;
}

CustomCommandsWindowController::CustomCommandsWindowController(CustomCommandManager& store)
    : WindowController(u"customCommands"_s, {700, 500}), m_store(store), m_list(new CommandListView),
      m_editor(new CommandEditorView)
{
    // Set the title before sidebar() runs, because the list takes its accessible name from it.
    setWindowTitle(qtTrId("customCommands.windowTitle"));
    setMinimumSize(600, 400);
    m_editor->setMinimumWidth(300);
    auto* split = new QSplitter;
    split->addWidget(sidebar());
    split->addWidget(m_editor);
    split->setChildrenCollapsible(false);
    // The list has a stretch factor of 0, so extra width goes to the form. The sizes below add up
    // to the 700 given to the base class.
    split->setStretchFactor(1, 1);
    split->setSizes({230, 470});
    auto* column = new QVBoxLayout(this);
    column->setSpacing(0);
    column->addWidget(new StoreNotice(store, this));
    column->addWidget(split, 1);
    setFirstField(m_list);

    connect(m_list, &CommandListView::commandChosen, this, &CustomCommandsWindowController::showSelection);
    connect(m_list, &CommandListView::commandMoved, &store, &CustomCommandManager::reorderCommand);
    connect(m_editor, &CommandEditorView::edited, &store, &CustomCommandManager::updateCommand);
    // Edits that are still in the form must reach the store before it flushes.
    connect(&store, &CustomCommandManager::aboutToFlush, m_editor, &CommandEditorView::finishEditing);
    // Queued, because most changes come from the list or the form, which are still busy with their own updates at that
    // moment.
    connect(
        &store, &CustomCommandManager::customCommandsChanged, this, [this] { reloadData(m_list->selectedId()); },
        Qt::QueuedConnection);
    // Called directly, after the buttons are connected, so that they start in the right state.
    reloadData({});
}

void CustomCommandsWindowController::hideEvent(QHideEvent* event)
{
    // Hiding the window doesn't press a button or change the selection, so the form has to be told
    // here to hand over its edits.
    m_editor->finishEditing();
    WindowController::hideEvent(event);
}

QWidget* CustomCommandsWindowController::sidebar()
{
    auto* sidebar = new DynamicBackgroundView(Theme::Color::sidebarBackground, 0);
    sidebar->setHasBorder(false);
    sidebar->setMinimumWidth(180);
    m_list->setAccessibleName(windowTitle());
    m_list->setFrameShape(QFrame::NoFrame);
    // Lets the sidebar's own background show through the list.
    m_list->viewport()->setAutoFillBackground(false);
    auto* column = new QVBoxLayout(sidebar);
    column->setContentsMargins(QMargins(2, 2, 2, 2) * Theme::step);
    column->setSpacing(Theme::step);
    column->addWidget(m_list);
    column->addLayout(toolbar());
    return sidebar;
}

QLayout* CustomCommandsWindowController::toolbar()
{
    auto* add = new IconButton(Symbol::add, qtTrId("customCommands.addCommand"));
    auto* remove = new IconButton(Symbol::remove, qtTrId("customCommands.deleteCommand"));
    auto* more = new IconButton(Symbol::more, qtTrId("common.moreActions"));
    auto* row = new QHBoxLayout;
    row->setSpacing(Theme::step);
    // Qt calls slots in the order in which they were connected, so this loop has to stay above the
    // connections for the actions.
    for (IconButton* button : {add, remove, more}) {
        // Connect this first, so that each action uses what the form shows.
        connect(button, &IconButton::clicked, m_editor, &CommandEditorView::finishEditing);
        row->addWidget(button);
    }
    row->addStretch();

    // The button owns the menu, which is deleted with it.
    auto* menu = new QMenu(more);
    QAction* duplicate = menu->addAction(qtTrId("customCommands.duplicateCommand"), this,
                                         &CustomCommandsWindowController::duplicateCommand);
    menu->addSeparator();
    menu->addAction(qtTrId("customCommands.importCommands") + u'…', this,
                    [this] { start(PackageDialogs::importCommands(&m_store, this), "importing commands"); });
    menu->addAction(qtTrId("customCommands.exportCommands") + u'…', this,
                    [this] { start(PackageDialogs::exportCommands(&m_store, this), "exporting commands"); });

    connect(add, &IconButton::clicked, this, &CustomCommandsWindowController::addCommand);
    connect(remove, &IconButton::clicked, this, [this] { start(deleteCommand(), "deleting a command"); });
    connect(more, &IconButton::clicked, menu,
            [menu, more] { menu->popup(more->mapToGlobal(more->rect().bottomLeft())); });
    connect(this, &CustomCommandsWindowController::selectionShown, remove, &IconButton::setEnabled);
    connect(this, &CustomCommandsWindowController::selectionShown, duplicate, &QAction::setEnabled);
    return row;
}

std::optional<CustomVoiceCommand> CustomCommandsWindowController::selectedCommand() const
{
    // The list supplies just the id. The command itself is read from the store, so it includes
    // edits made since the list was filled.
    const std::optional<QUuid> id = m_list->selectedId();
    return id ? m_store.command(*id) : std::nullopt;
}

void CustomCommandsWindowController::reloadData(std::optional<QUuid> selected)
{
    // The list takes the new rows and the wanted selection together. The form is then updated
    // explicitly, so this doesn't depend on the list signalling a change.
    m_list->setCommands(m_store.allCommands(), selected);
    showSelection();
}

void CustomCommandsWindowController::showSelection()
{
    const std::optional<CustomVoiceCommand> command = selectedCommand();
    if (command)
        m_editor->loadCommand(*command);
    else
        m_editor->clearEditor();
    Q_EMIT selectionShown(command.has_value());
}

void CustomCommandsWindowController::addCommand()
{
    // The id isn't set here but comes with the new object, which is why it can be used below to
    // select the row.
    const CustomVoiceCommand command{.name = qtTrId("customCommands.newName"),
                                     .triggerPhrases = {qtTrId("customCommands.newPhrase")},
                                     .promptTemplate = u"{{selected_text}}"_s};
    m_store.addCommand(command);
    // The reload that the store's signal triggers is queued and would come too late: the new
    // command must be in the form before its name is edited. The queued reload then keeps this
    // selection.
    reloadData(command.id);
    m_editor->editName();
}

void CustomCommandsWindowController::duplicateCommand()
{
    const std::optional<QUuid> id = m_list->selectedId();
    // Without a selection, or if the store returns no copy, the list and the form stay as they
    // are.
    if (const auto copy = id ? m_store.duplicateCommand(*id) : std::nullopt)
        reloadData(copy->id);
}

Task<> CustomCommandsWindowController::deleteCommand()
{
    // This copy is kept while the question is open. The command named in the question is therefore
    // the one deleted, even if the selection changes in the meantime. The list is refilled through
    // the store's signal.
    const std::optional<CustomVoiceCommand> command = selectedCommand();
    if (command && co_await ask({.title = qtTrId("customCommands.deleteCommand"),
                                 .message = qtTrId("customCommands.deleteQuestion").arg(command->displayName()),
                                 .choices = {qtTrId("customCommands.deleteCommand")},
                                 .style = Alert::Style::destructive},
                                this))
        m_store.deleteCommand(command->id);
}
