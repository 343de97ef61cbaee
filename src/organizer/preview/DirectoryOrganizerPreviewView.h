#pragma once

#include "organizer/OrganizerOperation.h"
#include "ui/table/RecordTable.h"

#include <QDir>

/// The operations of a plan, grouped into trash, moves, and renames. Each has a checkbox.
class DirectoryOrganizerPreviewView : public RecordTable
{
    Q_OBJECT

public:
    DirectoryOrganizerPreviewView(QList<OrganizerOperation> operations, const QString& directory);

    /// The selected operations, in the order of the plan.
    QList<OrganizerOperation> chosen() const;
    qsizetype chosenCount() const { return m_checkedStates.count(true); }

Q_SIGNALS:
    void choiceChanged();

protected:
    void keyPressEvent(QKeyEvent* event) override;

private:
    struct PreviewRow
    {
        const char* title = nullptr; ///< only set for the header of a group
        qsizetype count = 0;         ///< the number of operations in the header's group
        qsizetype index = 0;         ///< the operation's index; only set for rows that aren't headers
    };

    TableCell cell(int row, int column) const;
    /// Includes the folders that lead to the file, because duplicates may have the same name.
    QString sourceName(const OrganizerOperation& operation) const;

    const QList<OrganizerOperation> m_operations;
    const QDir m_directory;
    QList<bool> m_checkedStates;
    QList<PreviewRow> m_rows;
};
