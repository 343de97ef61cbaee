#pragma once

#include "ui/controls/Button.h"

class UpdateChecker;

/// Checks for updates at once, and shows that it's checking. If an automatic check is already running, a click waits
/// for its result.
class CheckForUpdatesButton : public Button
{
public:
    explicit CheckForUpdatesButton(UpdateChecker& checker);
};
