#pragma once

#include "base/Task.h"
#include "commands/CustomVoiceCommand.h"
#include "ui/windows/WindowController.h"

class CommandEditorView;
class CommandListView;
class CustomCommandManager;

/// Where the user writes, orders and deletes commands: their list, and beside it the form of the selected one.
class CustomCommandsWindowController : public WindowController
{
    Q_OBJECT

public:
    static CustomCommandsWindowController& shared();
    explicit CustomCommandsWindowController(CustomCommandManager& store);

Q_SIGNALS:
    void selectionShown(bool hasCommand);

protected:
    void hideEvent(QHideEvent* event) override;

private:
    QWidget* sidebar();
    QLayout* toolbar();
    std::optional<CustomVoiceCommand> selectedCommand() const;
    void reloadData(std::optional<QUuid> wanted);
    void showSelection();
    void addCommand();
    void duplicateCommand();
    Task<> deleteCommand();

    CustomCommandManager& m_store;
    CommandListView* m_list;
    CommandEditorView* m_editor;
};
