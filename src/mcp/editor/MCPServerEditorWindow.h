#pragma once

#include "base/Task.h"
#include "mcp/editor/MCPServerForm.h"
#include "ui/controls/EnumBox.h"

#include <QDialog>

class Button;
class Label;
class MCPServerConfigStore;
class QFormLayout;
class QLineEdit;
class StatusLabel;

/// The window for adding or changing a server. After saving, it shows whether the server works, and stays open until
/// the user closes it.
class MCPServerEditorWindow : public QDialog
{
public:
    /// Edits an existing server, or a new one if none is given.
    static Task<> present(MCPServerConfigStore* store, std::optional<MCPServerConfig> existingConfig = {});

private:
    MCPServerEditorWindow(MCPServerConfigStore* store, const MCPServerConfig& config);

    QLineEdit* addField(const QString& label, const QString& text, const QString& placeholder = {});
    void addRow(const QString& label, QWidget* control);
    void transportChanged();
    void savePressed();
    void showStatus();
    void showReason(const QString& reason);
    void fitHeight();

    MCPServerConfigStore* const m_store;
    MCPServerConfig m_config;
    bool m_isSaved = false;
    QFormLayout* m_form;
    EnumBox<MCPTransportType>* m_transportBox;
    QLineEdit* m_nameField;
    QLineEdit* m_commandField;
    QLineEdit* m_argsField;
    QLineEdit* m_urlField;
    QLineEdit* m_headersField;
    QLineEdit* m_timeoutField;
    StatusLabel* m_statusLabel;
    Label* m_reasonLabel;
    Button* m_closeButton;
};
