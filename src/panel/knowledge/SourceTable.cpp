/*
 * Shows knowledge sources as rows with a name and a coloured status, and keeps row N of the tree
 * in step with entry N of m_sources. setSources() removes the rows of vanished sources, stores the
 * new data and has showSources() rewrite the rest, so surviving rows keep their selection.
 * selectedSources() maps rows back to ids by that same index. A theme change also runs
 * showSources() on the stored data.
 */
#include "panel/knowledge/SourceTable.h"

#include "base/EnumTable.h"
#include "ui/labels/PlainToolTip.h"
#include "ui/Symbol.h"

#include <QFileInfo>
#include <QHeaderView>

namespace {

enum Column { pathColumn, statusColumn };

struct StatusLook
{
    const char* text; ///< if it's null, the row shows the number of chunks
    DynamicColor color;
};

constexpr auto statusLooks = enumTable<RAGSourceStatus, StatusLook>({
    {RAGSourceStatus::pending, {QT_TRID_NOOP("rag.status.pending"), Theme::Color::secondaryText}},
    {RAGSourceStatus::indexing, {QT_TRID_NOOP("rag.status.indexing"), Theme::Color::accentText}},
    {RAGSourceStatus::indexed, {nullptr, Theme::Color::success}},
    {RAGSourceStatus::error, {QT_TRID_NOOP("rag.status.error"), Theme::Color::danger}},
});

// An indexed source without chunks gets a warning in place of a count: a folder says it has no
// files, a document that it has no text. Other cases come from the table, which is indexed by the
// status value.
StatusLook lookOf(const RAGSource& source)
{
    if (source.status != RAGSourceStatus::indexed || source.chunkCount > 0)
        return statusLooks[int(source.status)];
    return {source.isDirectory ? QT_TRID_NOOP("rag.status.noFiles") : QT_TRID_NOOP("rag.status.noText"),
            Theme::Color::warning};
}

// Adds the memory use only from 1,000,000 bytes on, the start of SI megabytes. For example,
// 999,999 gives just the count, while 12,345,678 adds "12 MB", as no decimals are asked for.
QString chunksOf(const RAGSource& source, qint64 memoryUse)
{
    const QLocale locale;
    const QString count = locale.toString(source.chunkCount);
    return memoryUse < 1'000'000 ? count
                                 : qtTrId("rag.status.memoryUse")
                                       .arg(count, locale.formattedDataSize(memoryUse, 0, QLocale::DataSizeSIFormat));
}

void showSource(QTreeWidgetItem& row, const RAGSource& source, qint64 memoryUse)
{
    // A path that ends in a slash, such as a drive's root, has no file name, so the whole path is
    // shown instead.
    const QString name = QFileInfo(source.path).fileName();
    row.setIcon(pathColumn, source.isDirectory ? icon(Symbol::folder, Theme::Color::accent) : icon(Symbol::document));
    row.setText(pathColumn, name.isEmpty() ? source.path : name);
    row.setToolTip(pathColumn, plainToolTip(source.path));

    const auto& [text, color] = lookOf(source);
    row.setText(statusColumn, text ? qtTrId(text) : chunksOf(source, memoryUse));
    row.setForeground(statusColumn, QColor(color));
    row.setTextAlignment(statusColumn, Qt::AlignTrailing | Qt::AlignVCenter);
    row.setToolTip(statusColumn, plainToolTip(source.errorMessage.value_or(QString())));
}

} // namespace

SourceTable::SourceTable()
{
    setAccessibleName(qtTrId("rag.sources"));
    // The labels also create the two columns, which must exist before their resize modes are set
    // below.
    setHeaderLabels({qtTrId("rag.pathColumn"), qtTrId("rag.statusColumn")});
    setHeaderHidden(true);
    header()->setStretchLastSection(false);
    header()->setSectionResizeMode(pathColumn, QHeaderView::Stretch);
    header()->setSectionResizeMode(statusColumn, QHeaderView::ResizeToContents);
    setRootIsDecorated(false);
    setSelectionMode(ExtendedSelection);
    setTextElideMode(Qt::ElideMiddle);
    setFixedHeight(Theme::step * 36);
    // Rows hold plain QColor values, which don't follow the theme by themselves.
    connect(&Theme::shared(), &Theme::changed, this, &SourceTable::showSources);
}

void SourceTable::setSources(const QList<RAGSource>& sources, const QHash<QUuid, qint64>& memoryUse)
{
    // Existing sources never change places: new ones are always at the end.
    for (int row = topLevelItemCount() - 1; row >= 0; --row) {
        // Going backwards keeps the remaining indexes valid. With A, B, C shown and A, C, D coming
        // in, row 1 goes, A and C stay, and showSources() appends D.
        if (std::ranges::count(sources, m_sources[row].id, &RAGSource::id) == 0) {
            // During the removal, rows and m_sources don't match, so a selection handler that
            // called selectedSources() would get wrong ids.
            const QSignalBlocker silent(this);
            delete topLevelItem(row);
        }
    }
    m_sources = sources;
    m_memoryUse = memoryUse;
    showSources();
}

void SourceTable::showSources()
{
    // A new item appends itself to the tree, so the next index is again either an existing row or
    // the one to add. An id without a memory entry counts as 0 bytes.
    for (int row = 0; row < m_sources.size(); ++row)
        showSource(row < topLevelItemCount() ? *topLevelItem(row) : *new QTreeWidgetItem(this), m_sources[row],
                   m_memoryUse.value(m_sources[row].id));
}

QList<QUuid> SourceTable::selectedSources() const
{
    QList<QUuid> ids;
    for (QTreeWidgetItem* row : selectedItems())
        ids.append(m_sources[indexOfTopLevelItem(row)].id);
    return ids;
}
