#include "mcp/editor/MCPServerEditorWindow.h"

#include "mcp/MCPServerConfigStore.h"
#include "ui/controls/Button.h"
#include "ui/controls/PasteableTextField.h"
#include "ui/labels/Label.h"

#include <QApplication>
#include <QComboBox>
#include <QFormLayout>

Task<> MCPServerEditorWindow::present(MCPServerConfigStore* store, std::optional<MCPServerConfig> existingConfig)
{
    const MCPServerConfig config = existingConfig.value_or(MCPServerConfig());
    auto* window = new MCPServerEditorWindow(MCPServerForm::of(config));
    window->setWindowTitle(existingConfig ? qtTrId("mcp.editor.editTitle") : qtTrId("mcp.editor.addTitle"));
    // The server may have been switched while the window was open.
    if (const std::optional<MCPServerForm> form = co_await answer(window))
        store->save(form->appliedTo(store->find(config.id).value_or(config)));
}

MCPServerEditorWindow::MCPServerEditorWindow(const MCPServerForm& shown)
    : QuestionWindow(std::nullopt), m_rows(new QFormLayout), m_transport(new QComboBox)
{
    auto* column = new QVBoxLayout(this);
    column->setContentsMargins(Theme::step * 6, Theme::step * 6, Theme::step * 6, Theme::step * 6);
    column->setSpacing(Theme::step * 5);
    column->addLayout(m_rows);
    m_rows->setSpacing(Theme::step * 3);

    m_transport->addItems({displayName(MCPTransportType::stdio), displayName(MCPTransportType::http)});
    m_transport->setCurrentIndex(int(shown.transportType));
    m_name = addField(qtTrId("mcp.editor.name"), shown.name, qtTrId("mcp.editor.namePlaceholder"));
    addRow(qtTrId("mcp.editor.transport"), m_transport);
    m_command = addField(qtTrId("mcp.editor.command"), shown.command, qtTrId("mcp.editor.commandPlaceholder"));
    m_args = addField(qtTrId("mcp.editor.args"), shown.args, qtTrId("mcp.editor.argsPlaceholder"));
    m_url = addField(qtTrId("mcp.editor.url"), shown.url, qtTrId("mcp.editor.urlPlaceholder"));
    m_headers = addField(qtTrId("mcp.editor.headers"), shown.headers, qtTrId("mcp.editor.headersPlaceholder"));
    m_timeout = addField(qtTrId("mcp.editor.timeout"), shown.timeout);
    m_timeout->setFixedWidth(Theme::step * 18);

    auto* cancel = new Button(qtTrId("common.cancel"));
    auto* save = new Button(qtTrId("common.save"), Button::Kind::primary);
    auto* buttons = new QHBoxLayout;
    column->addLayout(buttons);
    buttons->setSpacing(Theme::step * 2);
    buttons->addStretch();
    buttons->addWidget(cancel);
    buttons->addWidget(save);
    save->setDefault(true);

    connect(m_transport, &QComboBox::currentIndexChanged, this, &MCPServerEditorWindow::transportChanged);
    connect(cancel, &Button::clicked, this, &QDialog::reject);
    connect(save, &Button::clicked, this, &MCPServerEditorWindow::savePressed);
    transportChanged();
    setFixedSize(Theme::step * 115, sizeHint().height());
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
    auto* title = new Label(label, Theme::Text::body, Label::Tone::secondary);
    title->setWordWrap(false);
    title->setBuddy(control);
    control->setAccessibleName(label);
    m_rows->addRow(title, control);
}

void MCPServerEditorWindow::transportChanged()
{
    const bool isRemote = MCPTransportType(m_transport->currentIndex()) == MCPTransportType::http;
    for (QWidget* field : {m_command, m_args})
        m_rows->setRowVisible(field, !isRemote);
    for (QWidget* field : {m_url, m_headers})
        m_rows->setRowVisible(field, isRemote);
}

void MCPServerEditorWindow::savePressed()
{
    if (m_name->text().trimmed().isEmpty()) {
        QApplication::beep();
        m_name->setFocus();
        return;
    }
    finish(MCPServerForm{.name = m_name->text(),
                         .transportType = MCPTransportType(m_transport->currentIndex()),
                         .command = m_command->text(),
                         .args = m_args->text(),
                         .url = m_url->text(),
                         .headers = m_headers->text(),
                         .timeout = m_timeout->text()});
}
