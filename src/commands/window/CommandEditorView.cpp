#include "commands/window/CommandEditorView.h"

#include "platform/ApplicationList.h"
#include "ui/controls/PasteableTextView.h"
#include "ui/controls/Switch.h"
#include "ui/labels/EmptyStateView.h"
#include "ui/labels/Label.h"

#include <QGridLayout>
#include <QLineEdit>
#include <QScrollArea>

using namespace Qt::StringLiterals;

namespace {

enum Page { emptyPage, formPage };

QLayout* labeledRows(const QList<std::pair<QString, QWidget*>>& controls)
{
    auto* grid = new QGridLayout;
    grid->setHorizontalSpacing(Theme::step * 3);
    grid->setVerticalSpacing(Theme::step * 2);
    grid->setColumnStretch(1, 1);
    for (int row = 0; const auto& [title, control] : controls) {
        auto* label = new Label(title);
        label->setWordWrap(false);
        control->setAccessibleName(title);
        grid->addWidget(label, row, 0);
        grid->addWidget(control, row++, 1, qobject_cast<Switch*>(control) ? Qt::AlignLeft : Qt::Alignment());
    }
    return grid;
}

/// Returns what the user has typed since the field was filled or this was last called.
std::optional<QString> takeEdit(QLineEdit* field)
{
    if (!field->isModified())
        return {};
    field->setModified(false);
    return field->text();
}

void setFieldText(QLineEdit* field, const QString& text)
{
    field->setText(text);
    field->setCursorPosition(0);
}

} // namespace

CommandEditorView::CommandEditorView()
    : m_nameField(new QLineEdit), m_triggersField(new QLineEdit), m_promptTextView(new PasteableTextView),
      m_actionPopup(new EnumBox<CommandActionType>), m_requiresSelectedTextSwitch(new Switch),
      m_targetAppsField(new QLineEdit), m_enabledSwitch(new Switch)
{
    m_nameField->setPlaceholderText(qtTrId("customCommands.namePlaceholder"));
    m_triggersField->setPlaceholderText(qtTrId("customCommands.triggersPlaceholder"));
    m_targetAppsField->setPlaceholderText(qtTrId("customCommands.targetAppsPlaceholder"));
    m_promptTextView->setFont(Theme::font(Theme::Text::monospaced));
    m_actionPopup->setMinimumWidth(Theme::step * 30);
    m_actionPopup->addValue(CommandActionType::paste, qtTrId("customCommands.actionPaste"));
    m_actionPopup->addValue(CommandActionType::showInChat, qtTrId("customCommands.actionShowInChat"));
    m_actionPopup->addValue(CommandActionType::copyToClipboard, qtTrId("customCommands.actionCopyToClipboard"));
    insertWidget(emptyPage, new EmptyStateView(Symbol::command, qtTrId("customCommands.emptyTitle"),
                                               qtTrId("customCommands.emptyHint")));
    insertWidget(formPage, form());

    for (QLineEdit* field : {m_nameField, m_triggersField, m_targetAppsField})
        connect(field, &QLineEdit::editingFinished, this, &CommandEditorView::finishEditing);
    connect(m_promptTextView, &QPlainTextEdit::textChanged, this,
            [this] { saveValue(&CustomVoiceCommand::promptTemplate, m_promptTextView->toPlainText()); });
    connect(m_actionPopup, &QComboBox::currentIndexChanged, this,
            [this] { saveValue(&CustomVoiceCommand::actionType, m_actionPopup->value()); });
    connect(m_requiresSelectedTextSwitch, &QCheckBox::toggled, this,
            [this](bool isOn) { saveValue(&CustomVoiceCommand::requiresSelectedText, isOn); });
    connect(m_enabledSwitch, &QCheckBox::toggled, this,
            [this](bool isOn) { saveValue(&CustomVoiceCommand::isEnabled, isOn); });
}

QWidget* CommandEditorView::form()
{
    m_promptTextView->setAccessibleName(qtTrId("customCommands.promptTemplate"));
    // The prompt gets the remaining height. It needs its own layout, so that the scroll area takes its minimum height
    // into account.
    m_promptTextView->setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Ignored);
    m_promptTextView->setMinimumHeight(Theme::step * 30);
    auto* prompt = new QVBoxLayout;
    prompt->addWidget(m_promptTextView);

    auto* form = new QWidget;
    auto* column = new QVBoxLayout(form);
    column->setContentsMargins(QMargins(5, 4, 5, 4) * Theme::step);
    column->addLayout(labeledRows(
        {{qtTrId("customCommands.name"), m_nameField}, {qtTrId("customCommands.triggers"), m_triggersField}}));
    column->addWidget(new Label(qtTrId("customCommands.triggersHint"), Theme::Text::caption));
    column->addSpacing(Theme::step * 2);
    column->addWidget(new Label(qtTrId("customCommands.promptTemplate")));
    column->addLayout(prompt, 1);
    column->addWidget(new Label(qtTrId("customCommands.promptPlaceholder"), Theme::Text::caption));
    column->addSpacing(Theme::step * 2);
    column->addLayout(labeledRows({{qtTrId("customCommands.actionType"), m_actionPopup},
                                   {qtTrId("customCommands.requiresSelectedText"), m_requiresSelectedTextSwitch},
                                   {qtTrId("customCommands.targetApps"), m_targetAppsField},
                                   {qtTrId("customCommands.enabled"), m_enabledSwitch}}));

    auto* scroll = new QScrollArea;
    scroll->setFrameShape(QFrame::NoFrame);
    scroll->setWidgetResizable(true);
    scroll->setWidget(form);
    return scroll;
}

void CommandEditorView::loadCommand(const CustomVoiceCommand& command)
{
    if (m_currentCommand && m_currentCommand->id != command.id)
        finishEditing();
    // Without a current command, filling the controls doesn't save anything.
    const std::optional<CustomVoiceCommand> previousCommand = std::exchange(m_currentCommand, {});
    const auto differs = [&](auto member) {
        return !previousCommand || previousCommand->id != command.id || (*previousCommand).*member != command.*member;
    };
    if (differs(&CustomVoiceCommand::name))
        setFieldText(m_nameField, command.name);
    if (differs(&CustomVoiceCommand::triggerPhrases))
        setFieldText(m_triggersField, command.triggerPhrases.join(u", "_s));
    if (differs(&CustomVoiceCommand::promptTemplate))
        m_promptTextView->setPlainText(command.promptTemplate);
    if (differs(&CustomVoiceCommand::targetApps))
        setFieldText(m_targetAppsField, command.targetApps.value_or(QStringList()).join(u", "_s));
    m_actionPopup->setValue(command.actionType);
    m_requiresSelectedTextSwitch->setChecked(command.requiresSelectedText);
    m_enabledSwitch->setChecked(command.isEnabled);
    m_currentCommand = command;
    setCurrentIndex(formPage);
}

void CommandEditorView::clearEditor()
{
    finishEditing();
    m_currentCommand.reset();
    setCurrentIndex(emptyPage);
}

void CommandEditorView::finishEditing()
{
    if (const auto name = takeEdit(m_nameField))
        saveValue(&CustomVoiceCommand::name, *name);
    if (const auto phrases = takeEdit(m_triggersField))
        saveValue(&CustomVoiceCommand::triggerPhrases, ApplicationList::entries(*phrases));
    if (const auto list = takeEdit(m_targetAppsField)) {
        const QStringList names = ApplicationList::entries(*list);
        saveValue(&CustomVoiceCommand::targetApps, names.isEmpty() ? std::nullopt : std::optional(names));
    }
}

void CommandEditorView::editName()
{
    m_nameField->setFocus();
    m_nameField->selectAll();
}

/// Only saves this one field. Reading back the whole form would split an imported phrase that contains a comma.
template <typename Value> void CommandEditorView::saveValue(Value CustomVoiceCommand::* member, const Value& value)
{
    if (m_currentCommand && std::exchange((*m_currentCommand).*member, value) != value)
        Q_EMIT edited(*m_currentCommand);
}
