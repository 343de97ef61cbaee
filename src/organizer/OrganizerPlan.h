#pragma once

#include "organizer/OrganizerOperation.h"

struct OrganizerPlan
{
    QList<OrganizerOperation> operations; ///< in the order in which they're performed
    int unplannedFiles = 0;               ///< files that the model gave no usable answer for
    QString failure;                      ///< the latest reason for unplanned files, worded for the user
};
