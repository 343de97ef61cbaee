#pragma once

#include "organizer/OrganizerOperation.h"
#include "ui/table/RecordTable.h"

#include <QDir>

/// The operations of a plan in groups (trash, moves, renames), each with a check box.
class DirectoryOrganizerPreviewView : public RecordTable
{
    Q_OBJECT

public:
    DirectoryOrganizerPreviewView(QList<OrganizerOperation> operations, const QString& directory);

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
    /// With the folders on the way to the file. Of equal files both may have the same name.
    QString sourceName(const OrganizerOperation& operation) const;

    const QList<OrganizerOperation> m_operations;
    const QDir m_directory;
    QList<bool> m_checkedStates;
    QList<PreviewRow> m_rows;
};
