#include "commands/window/CommandEditorView.h"

#include "platform/ApplicationList.h"
#include "ui/Label.h"
#include "ui/PasteableTextField.h"
#include "ui/PasteableTextView.h"
#include "ui/Switch.h"
#include "ui/SymbolView.h"

#include <QComboBox>
#include <QGridLayout>
#include <QScrollArea>

using namespace Qt::StringLiterals;

namespace {

enum Page { emptyPage, formPage };

QWidget* emptyStateView()
{
    auto* view = new QWidget;
    auto* column = new QVBoxLayout(view);
    column->setSpacing(Theme::step * 2);
    column->addStretch();
    column->addWidget(new SymbolView(Symbol::command, 40, Theme::Color::disabledText), 0, Qt::AlignHCenter);
    for (Label* label : {new Label(qtTrId("customCommands.emptyTitle"), Theme::Text::heading),
                         new Label(qtTrId("customCommands.emptyHint"), Theme::Text::body, Label::Tone::secondary)}) {
        label->setAlignment(Qt::AlignHCenter);
        column->addWidget(label);
    }
    column->addStretch();
    return view;
}

/// What the user has typed into a field since it was filled or last asked.
std::optional<QString> takeEdit(QLineEdit* field)
{
    if (!field->isModified())
        return {};
    field->setModified(false);
    return field->text();
}

void fill(QLineEdit* field, const QString& text)
{
    field->setText(text);
    field->setCursorPosition(0);
}

} // namespace

CommandEditorView::CommandEditorView()
    : m_nameField(new PasteableTextField), m_triggersField(new PasteableTextField),
      m_promptTextView(new PasteableTextView), m_actionPopup(new QComboBox), m_requiresSelectedTextSwitch(new Switch),
      m_targetAppsField(new PasteableTextField), m_enabledSwitch(new Switch)
{
    m_nameField->setPlaceholderText(qtTrId("customCommands.namePlaceholder"));
    m_triggersField->setPlaceholderText(qtTrId("customCommands.triggersPlaceholder"));
    m_targetAppsField->setPlaceholderText(qtTrId("customCommands.targetAppsPlaceholder"));
    m_promptTextView->setFont(Theme::font(Theme::Text::monospaced));
    m_promptTextView->setMinimumHeight(Theme::step * 30);
    m_promptTextView->setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Ignored);
    m_actionPopup->addItems({qtTrId("customCommands.actionPaste"), qtTrId("customCommands.actionShowInChat"),
                             qtTrId("customCommands.actionCopyToClipboard")});
    insertWidget(emptyPage, emptyStateView());
    insertWidget(formPage, form());

    for (QLineEdit* field : {m_nameField, m_triggersField, m_targetAppsField})
        connect(field, &QLineEdit::editingFinished, this, &CommandEditorView::finishEditing);
    connect(m_promptTextView, &QPlainTextEdit::textChanged, this,
            [this] { store(&CustomVoiceCommand::promptTemplate, m_promptTextView->toPlainText()); });
    connect(m_actionPopup, &QComboBox::currentIndexChanged, this,
            [this](int index) { store(&CustomVoiceCommand::actionType, CommandActionType(index)); });
    connect(m_requiresSelectedTextSwitch, &QCheckBox::toggled, this,
            [this](bool isOn) { store(&CustomVoiceCommand::requiresSelectedText, isOn); });
    connect(m_enabledSwitch, &QCheckBox::toggled, this,
            [this](bool isOn) { store(&CustomVoiceCommand::isEnabled, isOn); });
}

QWidget* CommandEditorView::form()
{
    auto* form = new QWidget;
    auto* grid = new QGridLayout(form);
    grid->setContentsMargins(QMargins(5, 5, 5, 5) * Theme::step);
    grid->setSpacing(Theme::step * 3);
    grid->setColumnStretch(1, 1);
    const auto addRow = [grid](const QString& title, QWidget* control, Qt::Alignment alignment = {}) {
        auto* label = new Label(title, Theme::Text::body, Label::Tone::secondary);
        label->setWordWrap(false);
        control->setAccessibleName(title);
        const int row = grid->rowCount();
        grid->addWidget(label, row, 0);
        grid->addWidget(control, row, 1, alignment);
    };
    const auto addWide = [grid](QWidget* part) { grid->addWidget(part, grid->rowCount(), 0, 1, 2); };

    addRow(qtTrId("customCommands.name"), m_nameField);
    addRow(qtTrId("customCommands.triggers"), m_triggersField);
    grid->addWidget(new Label(qtTrId("customCommands.triggersHint"), Theme::Text::caption), grid->rowCount(), 1);
    addWide(new Label(qtTrId("customCommands.promptTemplate"), Theme::Text::body, Label::Tone::secondary));
    m_promptTextView->setAccessibleName(qtTrId("customCommands.promptTemplate"));
    addWide(m_promptTextView);
    grid->setRowStretch(grid->rowCount() - 1, 1);
    addWide(new Label(qtTrId("customCommands.promptPlaceholder"), Theme::Text::caption));
    addRow(qtTrId("customCommands.actionType"), m_actionPopup);
    addRow(qtTrId("customCommands.requiresSelectedText"), m_requiresSelectedTextSwitch, Qt::AlignLeft);
    addRow(qtTrId("customCommands.targetApps"), m_targetAppsField);
    addRow(qtTrId("customCommands.enabled"), m_enabledSwitch, Qt::AlignLeft);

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
    // Without a current command, filling the controls stores nothing.
    const std::optional<CustomVoiceCommand> before = std::exchange(m_currentCommand, {});
    const auto differs = [&](auto member) {
        return !before || before->id != command.id || (*before).*member != command.*member;
    };
    if (differs(&CustomVoiceCommand::name))
        fill(m_nameField, command.name);
    if (differs(&CustomVoiceCommand::triggerPhrases))
        fill(m_triggersField, command.triggerPhrases.join(u", "_s));
    if (differs(&CustomVoiceCommand::promptTemplate))
        m_promptTextView->setPlainText(command.promptTemplate);
    if (differs(&CustomVoiceCommand::targetApps))
        fill(m_targetAppsField, command.targetApps.value_or(QStringList()).join(u", "_s));
    m_actionPopup->setCurrentIndex(int(command.actionType));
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
        store(&CustomVoiceCommand::name, *name);
    if (const auto phrases = takeEdit(m_triggersField))
        store(&CustomVoiceCommand::triggerPhrases, ApplicationList::entries(*phrases));
    if (const auto list = takeEdit(m_targetAppsField)) {
        const QStringList names = ApplicationList::entries(*list);
        store(&CustomVoiceCommand::targetApps, names.isEmpty() ? std::nullopt : std::optional(names));
    }
}

void CommandEditorView::editName()
{
    m_nameField->setFocus();
    m_nameField->selectAll();
}

/// One member at a time: an imported phrase with a comma would be split if the whole form were read back.
template <typename Value> void CommandEditorView::store(Value CustomVoiceCommand::* member, const Value& value)
{
    if (m_currentCommand && std::exchange((*m_currentCommand).*member, value) != value)
        Q_EMIT edited(*m_currentCommand);
}
