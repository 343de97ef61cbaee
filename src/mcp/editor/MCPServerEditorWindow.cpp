/*
 * Lets the user edit one server's configuration and then watch whether it connects. Pressing Save
 * turns the text fields into a configuration, checks its name, passes it to the store and writes
 * parsed values back into the fields. From then on, change signals from the shared manager refresh
 * the status until the window is closed. The window has a fixed size, so changes of the visible
 * rows or the reason have to end in `fitHeight`.
 */
#include "mcp/editor/MCPServerEditorWindow.h"

#include "base/text/Text.h"
#include "mcp/MCPServerConfigStore.h"
#include "mcp/MCPServerManager.h"
#include "mcp/MCPServerStatus.h"
#include "ui/controls/Button.h"
#include "ui/labels/FieldLabel.h"
#include "ui/labels/LongWords.h"
#include "ui/windows/QuestionWindow.h"

#include <QApplication>
#include <QFormLayout>
#include <QLineEdit>

Task<> MCPServerEditorWindow::present(MCPServerConfigStore* store, std::optional<MCPServerConfig> existingConfig)
{
    auto* window = new MCPServerEditorWindow(store, existingConfig.value_or(MCPServerConfig()));
    window->setWindowTitle(existingConfig ? qtTrId("mcp.editor.editTitle") : qtTrId("mcp.editor.addTitle"));
    co_await showUntilClosed(window, {});
}

MCPServerEditorWindow::MCPServerEditorWindow(MCPServerConfigStore* store, const MCPServerConfig& config)
    : m_store(store), m_config(config), m_form(new QFormLayout), m_transportBox(new EnumBox<MCPTransportType>),
      m_statusLabel(new StatusLabel), m_reasonLabel(new Label({}, Theme::Text::caption)),
      m_closeButton(new Button(qtTrId("common.cancel")))
{
    const MCPServerForm shown = MCPServerForm::of(config);
    auto* column = new QVBoxLayout(this);
    column->setSpacing(Theme::step * 5);
    column->addLayout(m_form);
    m_form->setSpacing(Theme::step * 3);

    for (const MCPTransportType type : {MCPTransportType::stdio, MCPTransportType::http})
        m_transportBox->addValue(type, displayName(type));
    m_transportBox->setValue(shown.transportType);
    m_nameField = addField(qtTrId("mcp.editor.name"), shown.name, qtTrId("mcp.editor.namePlaceholder"));
    addRow(qtTrId("mcp.editor.transport"), m_transportBox);
    m_commandField = addField(qtTrId("mcp.editor.command"), shown.command, qtTrId("mcp.editor.commandPlaceholder"));
    m_argsField = addField(qtTrId("mcp.editor.args"), shown.args, qtTrId("mcp.editor.argsPlaceholder"));
    m_urlField = addField(qtTrId("mcp.editor.url"), shown.url, qtTrId("mcp.editor.urlPlaceholder"));
    m_headersField = addField(qtTrId("mcp.editor.headers"), shown.headers, qtTrId("mcp.editor.headersPlaceholder"));
    m_timeoutField = addField(qtTrId("mcp.editor.timeout"), shown.timeout);
    m_timeoutField->setFixedWidth(Theme::step * 18);

    m_statusLabel->hide();
    m_reasonLabel->hide();
    // Lets the label become narrower than its text asks for, so a long reason can't push the
    // layout beyond the fixed width.
    m_reasonLabel->setMinimumWidth(1);
    column->addWidget(m_reasonLabel);
    auto* save = new Button(qtTrId("common.save"), Button::Kind::primary);
    auto* buttons = new QHBoxLayout;
    column->addLayout(buttons);
    buttons->setSpacing(Theme::step * 2);
    buttons->addWidget(m_statusLabel);
    buttons->addStretch();
    buttons->addWidget(m_closeButton);
    buttons->addWidget(save);
    save->setDefault(true);

    // Connected after the first `setValue`, so the constructor has to call `transportChanged`
    // itself below.
    connect(m_transportBox, &QComboBox::currentIndexChanged, this, &MCPServerEditorWindow::transportChanged);
    connect(m_closeButton, &Button::clicked, this, &QDialog::reject);
    connect(save, &Button::clicked, this, &MCPServerEditorWindow::savePressed);
    connect(&MCPServerManager::shared(), &MCPServerManager::mcpServersChanged, this,
            &MCPServerEditorWindow::showStatus);
    // The width has to be set before `transportChanged`, because `fitHeight` works out the height
    // for the current width.
    setFixedWidth(Theme::step * 115);
    transportChanged();
    m_nameField->setFocus();
}

QLineEdit* MCPServerEditorWindow::addField(const QString& label, const QString& text, const QString& placeholder)
{
    auto* field = new QLineEdit;
    field->setText(text);
    // Shows the start of a long value, as `setText` leaves the cursor at the end.
    field->setCursorPosition(0);
    field->setPlaceholderText(placeholder);
    addRow(label, field);
    return field;
}

void MCPServerEditorWindow::addRow(const QString& label, QWidget* control)
{
    control->setAccessibleName(label);
    m_form->addRow(new FieldLabel(label, control), control);
}

void MCPServerEditorWindow::transportChanged()
{
    // Rows are only hidden, so text typed for one transport is still there after switching to the
    // other and back.
    const bool isRemote = m_transportBox->value() == MCPTransportType::http;
    for (QWidget* field : {m_commandField, m_argsField})
        m_form->setRowVisible(field, !isRemote);
    for (QWidget* field : {m_urlField, m_headersField})
        m_form->setRowVisible(field, isRemote);
    fitHeight();
}

void MCPServerEditorWindow::savePressed()
{
    const MCPServerForm form{.name = m_nameField->text(),
                             .transportType = m_transportBox->value(),
                             .command = m_commandField->text(),
                             .args = m_argsField->text(),
                             .url = m_urlField->text(),
                             .headers = m_headersField->text(),
                             .timeout = m_timeoutField->text()};
    // The server may have been turned on or off while the window was open.
    const MCPServerConfig config = form.appliedTo(m_store->find(m_config.id).value_or(m_config));
    // Comparing IDs lets a server keep its own name. The name is already trimmed here, so "a "
    // collides with "a".
    const bool isNameTaken = std::ranges::any_of(m_store->cachedConfigs(), [&](const MCPServerConfig& other) {
        return other.name == config.name && other.id != config.id;
    });
    // Nothing has been stored at this point, and the window stays open for another try.
    if (config.name.isEmpty() || isNameTaken) {
        QApplication::beep();
        m_nameField->setFocus();
        return showReason(isNameTaken ? qtTrId("mcp.status.nameTaken").arg(config.name) : QString());
    }

    // Both members are set before the store is called, so that a change signal arriving during the
    // save finds the new configuration in `showStatus`.
    m_config = config;
    m_isSaved = true;
    // Shows how pasted text was understood: with untouched arguments, "npx -y tool" in the command
    // field becomes "npx" there and "-y tool" in the arguments.
    const MCPServerForm parsedForm = MCPServerForm::of(config);
    // The cast relies on the constructor adding the types in the order of their enum values. A new
    // index also swaps the visible rows through `transportChanged`.
    m_transportBox->setCurrentIndex(int(parsedForm.transportType));
    m_commandField->setText(parsedForm.command);
    m_argsField->setText(parsedForm.args);
    m_urlField->setText(parsedForm.url);
    m_headersField->setText(parsedForm.headers);
    m_closeButton->setText(qtTrId("common.done"));
    m_store->save(config);
    showStatus();
}

void MCPServerEditorWindow::showStatus()
{
    if (!m_isSaved)
        return;
    const MCPServerStatus status = MCPServerStatus::of(m_config);
    m_statusLabel->setStatus(status.text, status.tone);
    m_statusLabel->show();
    showReason(status.reason);
}

void MCPServerEditorWindow::showReason(const QString& reason)
{
    // The limit comes first so that the added breaks don't count towards it, and it keeps the
    // window's height within bounds.
    m_reasonLabel->setText(withBreaksInLongWords(firstCharacters(reason, 500)));
    m_reasonLabel->setHidden(reason.isEmpty());
    fitHeight();
}

void MCPServerEditorWindow::fitHeight()
{
    // Applies pending changes of rows and texts first; otherwise the sizes below could still be
    // the old ones.
    layout()->activate();
    setFixedHeight(layout()->hasHeightForWidth() ? layout()->totalHeightForWidth(width())
                                                 : layout()->totalSizeHint().height());
}
