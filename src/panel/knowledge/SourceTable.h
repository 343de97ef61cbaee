#pragma once

#include "knowledge/index/RAGSource.h"

#include <QTreeWidget>

/// The sources of the knowledge base, a row each: name and state.
class SourceTable : public QTreeWidget
{
public:
    SourceTable();

    /// Those that stay keep their selection.
    void setSources(const QList<RAGSource>& sources);
    QList<QUuid> selectedSources() const;

private:
    void showSources();

    QList<RAGSource> m_sources;
};
