#pragma once

#include "ui/controls/Button.h"

class UpdateChecker;

/// Checks at once. It says so while a check runs; a click during one that the user didn't start waits for its answer.
class CheckForUpdatesButton : public Button
{
    Q_OBJECT

public:
    explicit CheckForUpdatesButton(UpdateChecker& checker);
};
