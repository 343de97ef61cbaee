#pragma once

#include "organizer/OrganizerOperation.h"

struct OrganizerPlan
{
    QList<OrganizerOperation> operations; ///< in the order in which they're performed
    int unplannedFiles = 0;               ///< their request failed, or the reply was unreadable or left them out
    QString failure;                      ///< the latest reason for that, worded for the user
};
