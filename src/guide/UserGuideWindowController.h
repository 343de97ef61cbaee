#pragma once

#include "ui/windows/WindowController.h"

/// The user guide's window. It comes back with the section and the place in it that were read last.
class UserGuideWindowController : public WindowController
{
public:
    static UserGuideWindowController& shared();

    UserGuideWindowController();
};
