#include "mcp/editor/MCPServerEditorWindow.h"

#include "base/text/Text.h"
#include "mcp/MCPServerConfigStore.h"
#include "mcp/MCPServerManager.h"
#include "mcp/MCPServerStatus.h"
#include "ui/controls/Button.h"
#include "ui/controls/PasteableTextField.h"
#include "ui/labels/FieldLabel.h"
#include "ui/labels/LongWords.h"
#include "ui/windows/QuestionWindow.h"

#include <QApplication>
#include <QFormLayout>

Task<> MCPServerEditorWindow::present(MCPServerConfigStore* store, std::optional<MCPServerConfig> existingConfig)
{
    auto* window = new MCPServerEditorWindow(store, existingConfig.value_or(MCPServerConfig()));
    window->setWindowTitle(existingConfig ? qtTrId("mcp.editor.editTitle") : qtTrId("mcp.editor.addTitle"));
    co_await showUntilClosed(window, {});
}

MCPServerEditorWindow::MCPServerEditorWindow(MCPServerConfigStore* store, const MCPServerConfig& config)
    : m_store(store), m_config(config), m_rows(new QFormLayout), m_transport(new EnumBox<MCPTransportType>),
      m_status(new StatusLabel), m_reason(new Label({}, Theme::Text::caption)),
      m_close(new Button(qtTrId("common.cancel")))
{
    const MCPServerForm shown = MCPServerForm::of(config);
    auto* column = new QVBoxLayout(this);
    column->setContentsMargins(Theme::step * 6, Theme::step * 6, Theme::step * 6, Theme::step * 6);
    column->setSpacing(Theme::step * 5);
    column->addLayout(m_rows);
    m_rows->setSpacing(Theme::step * 3);

    for (const MCPTransportType type : {MCPTransportType::stdio, MCPTransportType::http})
        m_transport->addValue(type, displayName(type));
    m_transport->setValue(shown.transportType);
    m_name = addField(qtTrId("mcp.editor.name"), shown.name, qtTrId("mcp.editor.namePlaceholder"));
    addRow(qtTrId("mcp.editor.transport"), m_transport);
    m_command = addField(qtTrId("mcp.editor.command"), shown.command, qtTrId("mcp.editor.commandPlaceholder"));
    m_args = addField(qtTrId("mcp.editor.args"), shown.args, qtTrId("mcp.editor.argsPlaceholder"));
    m_url = addField(qtTrId("mcp.editor.url"), shown.url, qtTrId("mcp.editor.urlPlaceholder"));
    m_headers = addField(qtTrId("mcp.editor.headers"), shown.headers, qtTrId("mcp.editor.headersPlaceholder"));
    m_timeout = addField(qtTrId("mcp.editor.timeout"), shown.timeout);
    m_timeout->setFixedWidth(Theme::step * 18);

    m_status->hide();
    m_reason->hide();
    m_reason->setMinimumWidth(1);
    column->addWidget(m_reason);
    auto* save = new Button(qtTrId("common.save"), Button::Kind::primary);
    auto* buttons = new QHBoxLayout;
    column->addLayout(buttons);
    buttons->setSpacing(Theme::step * 2);
    buttons->addWidget(m_status);
    buttons->addStretch();
    buttons->addWidget(m_close);
    buttons->addWidget(save);
    save->setDefault(true);

    connect(m_transport, &QComboBox::currentIndexChanged, this, &MCPServerEditorWindow::transportChanged);
    connect(m_close, &Button::clicked, this, &QDialog::reject);
    connect(save, &Button::clicked, this, &MCPServerEditorWindow::savePressed);
    connect(&MCPServerManager::shared(), &MCPServerManager::mcpServersChanged, this,
            &MCPServerEditorWindow::showStatus);
    setFixedWidth(Theme::step * 115);
    transportChanged();
    m_name->setFocus();
}

QLineEdit* MCPServerEditorWindow::addField(const QString& label, const QString& text, const QString& placeholder)
{
    auto* field = new PasteableTextField;
    field->setText(text);
    field->setCursorPosition(0);
    field->setPlaceholderText(placeholder);
    addRow(label, field);
    return field;
}

void MCPServerEditorWindow::addRow(const QString& label, QWidget* control)
{
    control->setAccessibleName(label);
    m_rows->addRow(new FieldLabel(label, control), control);
}

void MCPServerEditorWindow::transportChanged()
{
    const bool isRemote = m_transport->value() == MCPTransportType::http;
    for (QWidget* field : {m_command, m_args})
        m_rows->setRowVisible(field, !isRemote);
    for (QWidget* field : {m_url, m_headers})
        m_rows->setRowVisible(field, isRemote);
    fitHeight();
}

void MCPServerEditorWindow::savePressed()
{
    const MCPServerForm form{.name = m_name->text(),
                             .transportType = m_transport->value(),
                             .command = m_command->text(),
                             .args = m_args->text(),
                             .url = m_url->text(),
                             .headers = m_headers->text(),
                             .timeout = m_timeout->text()};
    // The server may have been turned on or off while the window was open.
    const MCPServerConfig config = form.appliedTo(m_store->find(m_config.id).value_or(m_config));
    const bool isNameTaken = std::ranges::any_of(m_store->cachedConfigs(), [&](const MCPServerConfig& other) {
        return other.name == config.name && other.id != config.id;
    });
    if (config.name.isEmpty() || isNameTaken) {
        QApplication::beep();
        m_name->setFocus();
        return showReason(isNameTaken ? qtTrId("mcp.status.nameTaken").arg(config.name) : QString());
    }

    m_config = config;
    m_isSaved = true;
    const MCPServerForm parsedForm = MCPServerForm::of(config);
    m_transport->setCurrentIndex(int(parsedForm.transportType));
    m_command->setText(parsedForm.command);
    m_args->setText(parsedForm.args);
    m_url->setText(parsedForm.url);
    m_headers->setText(parsedForm.headers);
    m_close->setText(qtTrId("common.done"));
    m_store->save(config);
    showStatus();
}

void MCPServerEditorWindow::showStatus()
{
    if (!m_isSaved)
        return;
    const MCPServerStatus status = MCPServerStatus::of(m_config);
    m_status->setStatus(status.text, status.tone);
    m_status->show();
    showReason(status.reason);
}

void MCPServerEditorWindow::showReason(const QString& reason)
{
    m_reason->setText(withBreaksInLongWords(firstCharacters(reason, 500)));
    m_reason->setHidden(reason.isEmpty());
    fitHeight();
}

void MCPServerEditorWindow::fitHeight()
{
    layout()->activate();
    setFixedHeight(layout()->hasHeightForWidth() ? layout()->totalHeightForWidth(width())
                                                 : layout()->totalSizeHint().height());
}
