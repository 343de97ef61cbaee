#pragma once

#include "knowledge/IndexingPass.h"

#include <QWidget>

class Button;
class IconButton;
class Label;
class RAGManager;
class SourceTable;

/// Turns the knowledge base on or off, and lists its sources. All data belongs to the manager.
class RAGSettingsView : public QWidget
{
public:
    explicit RAGSettingsView(RAGManager& manager);

protected:
    void showEvent(QShowEvent* event) override;

private:
    QLayout* newSourcesSection();
    void connectToManager();
    void prepareKnowledgeBase();
    void updateControls();
    QString statusLine() const;
    Task<> addSources();
    void removeSelected();
    Task<> reindex();

    RAGManager& m_manager;
    QWidget* m_privacyRow;
    SourceTable* m_sourceTable;
    IconButton* m_addButton;
    IconButton* m_removeButton;
    Button* m_reindexButton;
    Label* m_statusLabel;
    std::optional<IndexingProgress> m_progress;
    bool m_isReindexing = false;
};
