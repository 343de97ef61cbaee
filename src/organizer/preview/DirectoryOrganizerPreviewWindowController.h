#pragma once

#include "organizer/OrganizerOperation.h"
#include "ui/windows/QuestionWindow.h"

/// Shows a plan, and lets the user deselect operations.
class DirectoryOrganizerPreviewWindowController : public QuestionWindow<QList<OrganizerOperation>>
{
public:
    /// Returns the operations to perform, in the order of the plan. Empty if the preview is canceled, closed, or
    /// replaced by a newer one. The remarks above the list explain what the plan leaves out.
    static Task<QList<OrganizerOperation>> showPreview(QList<OrganizerOperation> operations, QString directory,
                                                       QString remarks, std::stop_token stop = {});

private:
    DirectoryOrganizerPreviewWindowController(const QList<OrganizerOperation>& operations, const QString& directory,
                                              const QString& remarks);
};
