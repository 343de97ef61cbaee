#pragma once

#include "commands/CustomVoiceCommand.h"
#include "ui/controls/EnumBox.h"

#include <QStackedWidget>

class QCheckBox;
class QLineEdit;
class QPlainTextEdit;

/// The form for editing a command. It doesn't have a Save button: a single-line field is saved when the user leaves it,
/// and everything else immediately.
class CommandEditorView : public QStackedWidget
{
    Q_OBJECT

public:
    CommandEditorView();

    /// First saves what was typed for the previous command. If the same command is already shown, only updates controls
    /// whose values have changed, so that the cursor and unfinished text stay.
    void loadCommand(const CustomVoiceCommand& command);
    void clearEditor();
    /// Saves the field that the user is typing in. Clicking a tool button doesn't do that, because the focus stays in
    /// the field.
    void finishEditing();
    /// Selects the name, so that the user can replace it by typing.
    void editName();

Q_SIGNALS:
    void edited(const CustomVoiceCommand& command);

private:
    QWidget* form();
    template <typename Value> void saveValue(Value CustomVoiceCommand::* member, const Value& value);

    std::optional<CustomVoiceCommand> m_currentCommand;
    QLineEdit* m_nameField;
    QLineEdit* m_triggersField;
    QPlainTextEdit* m_promptTextView;
    EnumBox<CommandActionType>* m_actionPopup;
    QCheckBox* m_requiresSelectedTextSwitch;
    QLineEdit* m_targetAppsField;
    QCheckBox* m_enabledSwitch;
};
