#pragma once

#include "ui/windows/WindowController.h"
#include "updates/UpdateSource.h"

/// The user guide's window. It comes back with the section and the place in it that were read last.
class UserGuideWindowController : public WindowController
{
public:
    static UserGuideWindowController& shared();

    explicit UserGuideWindowController(const UpdateSource& publisher = UpdateSource::ofThisBuild());
};
