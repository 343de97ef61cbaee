#pragma once

#include "organizer/OrganizerOperation.h"
#include "ui/table/RecordTable.h"

/// The operations of a plan in groups (moves, renames, trash), each with a check box that is ticked at first.
class DirectoryOrganizerPreviewView : public RecordTable
{
    Q_OBJECT

public:
    explicit DirectoryOrganizerPreviewView(QList<OrganizerOperation> operations);

    /// The ticked operations, in the order of the plan.
    QList<OrganizerOperation> chosen() const;
    qsizetype chosenCount() const { return m_checkedStates.count(true); }

Q_SIGNALS:
    void choiceChanged();

protected:
    void keyPressEvent(QKeyEvent* event) override;

private:
    struct PreviewRow
    {
        const char* title = nullptr; ///< set in the header of a group
        qsizetype count = 0;         ///< of that group
        qsizetype index = 0;         ///< of the operation in any other row
    };

    TableCell cell(int row, int column) const;

    const QList<OrganizerOperation> m_operations;
    QList<bool> m_checkedStates;
    QList<PreviewRow> m_rows;
};
