#pragma once

#include "ui/windows/WindowController.h"
#include "updates/UpdateSource.h"

/// The user guide's window. It reopens where the user stopped reading.
class UserGuideWindowController : public WindowController
{
public:
    static UserGuideWindowController& shared();

    explicit UserGuideWindowController(const UpdateSource& publisher = UpdateSource::forThisBuild());
};
