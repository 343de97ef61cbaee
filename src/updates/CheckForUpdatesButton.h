#pragma once

#include "ui/controls/Button.h"

class UpdateChecker;

/// Checks for updates at once, and shows that it's checking. During an automatic check, a click waits for that one's
/// result.
class CheckForUpdatesButton : public Button
{
    Q_OBJECT

public:
    explicit CheckForUpdatesButton(UpdateChecker& checker);
};
