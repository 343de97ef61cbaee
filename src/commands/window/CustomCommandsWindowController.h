#pragma once

#include "base/Task.h"
#include "commands/CustomVoiceCommand.h"
#include "ui/windows/WindowController.h"

class CommandEditorView;
class CommandListView;
class CustomCommandManager;

/// The window for creating, editing, sorting, and deleting commands: a list, with a form for the selected command next
/// to it.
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
    void reloadData(std::optional<QUuid> selected);
    void showSelection();
    void addCommand();
    void duplicateCommand();
    Task<> deleteCommand();

    CustomCommandManager& m_store;
    CommandListView* m_list;
    CommandEditorView* m_editor;
};
