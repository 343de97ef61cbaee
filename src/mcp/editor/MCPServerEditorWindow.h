#pragma once

#include "mcp/editor/MCPServerForm.h"
#include "ui/windows/QuestionWindow.h"

class MCPServerConfigStore;
class QComboBox;
class QFormLayout;
class QLineEdit;

/// The window in which a server is added or changed.
class MCPServerEditorWindow : public QuestionWindow<std::optional<MCPServerForm>>
{
public:
    /// Saves what the user enters, as a new server unless one is given.
    static Task<> present(MCPServerConfigStore* store, std::optional<MCPServerConfig> existingConfig = {});

private:
    explicit MCPServerEditorWindow(const MCPServerForm& shown);

    QLineEdit* addField(const QString& label, const QString& text, const QString& placeholder = {});
    void addRow(const QString& label, QWidget* control);
    void transportChanged();
    void savePressed();

    QFormLayout* m_rows;
    QComboBox* m_transport;
    QLineEdit* m_name;
    QLineEdit* m_command;
    QLineEdit* m_args;
    QLineEdit* m_url;
    QLineEdit* m_headers;
    QLineEdit* m_timeout;
};
