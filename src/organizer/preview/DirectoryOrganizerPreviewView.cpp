/*
 * Lists the operations of a plan in a table, under one header row per kind that occurs. The rows
 * refer to operations by index, and the check states are kept in a list parallel to the
 * operations, so grouping changes neither the operations nor their order. The table fetches its
 * content through a callback to cell(), which combines row, operation and check state. A toggle
 * updates the state, refreshes the table, and then tells listeners to count or collect the chosen
 * operations again.
 */
#include "organizer/preview/DirectoryOrganizerPreviewView.h"

#include "organizer/preview/ChangeDelegate.h"

#include <QHeaderView>
#include <QKeyEvent>

using namespace Qt::StringLiterals;

namespace {
using Kind = OrganizerOperation::Kind;

// The order must match the column list that the constructor passes to RecordTable.
enum Column { checkBox, change, reason };

constexpr std::pair<Kind, const char*> groups[] = {
    {Kind::trash, QT_TRID_NOOP("directoryOrganizer.trashDuplicates")}, // first, so that nobody overlooks it
    {Kind::move, QT_TRID_NOOP("directoryOrganizer.moveFiles")},
    {Kind::rename, QT_TRID_NOOP("directoryOrganizer.renameFiles")},
};

QString target(const OrganizerOperation& operation)
{
    if (operation.kind == Kind::trash)
        return qtTrId("directoryOrganizer.trash");
    // A move also shows the new folder: /home/a/Docs/x.pdf becomes Docs/x.pdf for a move, but
    // x.pdf for a rename.
    return operation.destination.section(u'/', operation.kind == Kind::move ? -2 : -1);
}
} // namespace

// The base class receives the callback before the members that it reads exist, so the callback
// must not run until they are set up.
DirectoryOrganizerPreviewView::DirectoryOrganizerPreviewView(QList<OrganizerOperation> operations,
                                                             const QString& directory)
    : RecordTable({{nullptr, Theme::step * 9, 0},
                   {QT_TRID_NOOP("directoryOrganizer.proposedChanges"), 230, 3},
                   {QT_TRID_NOOP("directoryOrganizer.reason"), 140, 2}},
                  [this](int row, int column) { return cell(row, column); }),
      m_operations(std::move(operations)), m_directory(directory)
{
    for (const OrganizerOperation& operation : m_operations)
        m_checkedStates << operation.isCheckedByDefault;
    QList<int> headers;
    for (const auto& [kind, title] : groups) {
        const qsizetype count = std::ranges::count(m_operations, kind, &OrganizerOperation::kind);
        if (count == 0)
            continue;
        // The size before appending is the row number of the new header. With two trash operations
        // and three renames, the headers are rows 0 and 3, and the operations are rows 1 to 2 and
        // 4 to 6.
        headers << int(m_rows.size());
        m_rows << PreviewRow{.title = title, .count = count};
        for (qsizetype index = 0; index < m_operations.size(); ++index) {
            if (m_operations[index].kind == kind)
                m_rows << PreviewRow{.index = index};
        }
    }

    setAccessibleName(qtTrId("directoryOrganizer.proposedChanges"));
    setItemDelegateForColumn(change, new ChangeDelegate(this));
    setWordWrap(true);
    verticalHeader()->setDefaultSectionSize(Theme::step * 12);
    showRows(m_rows.size(), {});
    // Has to follow showRows, because a height can't be set for a row that doesn't exist yet.
    for (const int row : headers)
        setRowHeight(row, Theme::step * 7);

    connect(this, &RecordTable::toggled, this, [this](int row, bool isChecked) {
        // A header's index is 0, the same as that of the first operation, so a header must not be
        // toggled. That's why cell() sets no check state for it.
        m_checkedStates[m_rows[row].index] = isChecked;
        // The check state also decides the colors of the other columns, so they have to be
        // refreshed too.
        showRows(m_rows.size(), {});
        Q_EMIT choiceChanged();
    });
}

QList<OrganizerOperation> DirectoryOrganizerPreviewView::chosen() const
{
    QList<OrganizerOperation> checkedOperations;
    for (qsizetype index = 0; index < m_operations.size(); ++index) {
        if (m_checkedStates[index])
            checkedOperations << m_operations[index];
    }
    return checkedOperations;
}

void DirectoryOrganizerPreviewView::keyPressEvent(QKeyEvent* event)
{
    if (event->key() == Qt::Key_Return || event->key() == Qt::Key_Enter)
        event->ignore(); // leave Enter to the window's default button
    else
        RecordTable::keyPressEvent(event);
}

QString DirectoryOrganizerPreviewView::sourceName(const OrganizerOperation& operation) const
{
    const QString path = m_directory.relativeFilePath(operation.source);
    // With the directory /home/a/Downloads, the file old/x.pdf in it is shown as
    // Downloads/old/x.pdf if it goes to the trash, and otherwise as old/x.pdf.
    return operation.kind == Kind::trash ? m_directory.dirName() + u'/' + path : path;
}

TableCell DirectoryOrganizerPreviewView::cell(int row, int column) const
{
    const auto& [title, count, index] = m_rows[row];
    if (title)
        return {.text = column == change ? u"%1  (%2)"_s.arg(qtTrId(title)).arg(count) : QString()};

    const OrganizerOperation& operation = m_operations[index];
    const QString name = sourceName(operation);
    const bool isChecked = m_checkedStates[index];
    if (column == checkBox)
        return {.text = name, .isChecked = isChecked};
    if (column == reason)
        return {.text = operation.reason,
                .color = isChecked ? Theme::Color::secondaryText : Theme::Color::disabledText};
    const QString arrow = u"→  "_s + target(operation);
    // ChangeDelegate splits the text at the first line break. A file name may contain one itself,
    // so simplified() turns it into a space. The tooltip keeps the unchanged path.
    return {
        .text = name.simplified() + u'\n' + arrow, .isEnabled = isChecked, .toolTip = operation.source + u' ' + arrow};
}
