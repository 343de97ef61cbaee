#pragma once

#include "knowledge/index/RAGSource.h"

#include <QTreeWidget>

/// The knowledge base's sources, with the name and status of each.
class SourceTable : public QTreeWidget
{
public:
    SourceTable();

    /// Sources that are still in the list stay selected.
    void setSources(const QList<RAGSource>& sources, const QHash<QUuid, qint64>& memoryUse);
    QList<QUuid> selectedSources() const;

private:
    void showSources();

    QList<RAGSource> m_sources;
    QHash<QUuid, qint64> m_memoryUse;
};
