#pragma once

#include "organizer/OrganizerOperation.h"

struct OrganizerPlan
{
    QList<OrganizerOperation> operations; ///< in the order of execution
    int unplannedFiles = 0; ///< those whose request failed, or whose reply can't be read or leaves them out
    QString failure;        ///< why the last of these did, for the user
};
