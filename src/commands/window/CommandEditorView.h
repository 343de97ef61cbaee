#pragma once

#include "commands/CustomVoiceCommand.h"
#include "ui/controls/EnumBox.h"

#include <QStackedWidget>

class QCheckBox;
class QLineEdit;
class QPlainTextEdit;

/// The form of one command. It has no button to save: a line is stored when its editing ends, the rest with every
/// change.
class CommandEditorView : public QStackedWidget
{
    Q_OBJECT

public:
    CommandEditorView();

    /// Stores first what was typed for another command. For the one that is shown, only the controls whose values have
    /// changed are touched, so that the caret and a half-typed line stay.
    void loadCommand(const CustomVoiceCommand& command);
    void clearEditor();
    /// Stores the line that is being typed. Qt doesn't end its editing when a tool button is clicked.
    void finishEditing();
    /// Puts the keyboard into the name, ready to type over it.
    void editName();

Q_SIGNALS:
    void edited(const CustomVoiceCommand& command);

private:
    QWidget* form();
    template <typename Value> void store(Value CustomVoiceCommand::* member, const Value& value);

    std::optional<CustomVoiceCommand> m_currentCommand;
    QLineEdit* m_nameField;
    QLineEdit* m_triggersField;
    QPlainTextEdit* m_promptTextView;
    EnumBox<CommandActionType>* m_actionPopup;
    QCheckBox* m_requiresSelectedTextSwitch;
    QLineEdit* m_targetAppsField;
    QCheckBox* m_enabledSwitch;
};
