#pragma once

#include "organizer/OrganizerOperation.h"

struct OrganizerPlan
{
    QList<OrganizerOperation> operations; ///< in the order in which they're performed
    int unplannedFiles = 0;               ///< their request failed, or the reply was unreadable or left them out
    QString failure;                      ///< why that happened most recently, as a text for the user
};
