#pragma once

#include "organizer/OrganizerOperation.h"
#include "ui/windows/QuestionWindow.h"

/// Shows a plan, from which the user unticks what shall not happen.
class DirectoryOrganizerPreviewWindowController : public QuestionWindow<QList<OrganizerOperation>>
{
public:
    /// The operations to apply, in their order; none when the preview is cancelled, closed or replaced by a newer one.
    /// Above them stand the remarks, which tell what the plan leaves out.
    static Task<QList<OrganizerOperation>> showPreview(QList<OrganizerOperation> operations, QString directory,
                                                       QString remarks, std::stop_token stop = {});

private:
    DirectoryOrganizerPreviewWindowController(const QList<OrganizerOperation>& operations, const QString& directory,
                                              const QString& remarks);
};
