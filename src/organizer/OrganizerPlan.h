#pragma once

#include "organizer/OrganizerOperation.h"

struct OrganizerPlan
{
    QList<OrganizerOperation> operations; ///< in the order of execution
    int unplannedFiles = 0;               ///< those whose request failed, or got a reply that can't be read
    QString failure;                      ///< why the last of these did, for the user
};
