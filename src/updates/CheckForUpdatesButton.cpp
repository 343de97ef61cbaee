/*
 * Starts an update check on a click and follows the checker's state through its `changed` signal,
 * whoever started the check.
 */
#include "updates/CheckForUpdatesButton.h"

#include "updates/UpdateAlerts.h"

CheckForUpdatesButton::CheckForUpdatesButton(UpdateChecker& checker) : Button({})
{
    const auto showState = [this, &checker] {
        const bool isChecking = checker.isChecking();
        setText(isChecking ? qtTrId("settings.system.checkingForUpdates") : qtTrId("settings.system.checkForUpdates"));
        // The start of an automatic check leaves the button clickable. After a click, the end of
        // the check enables it again.
        if (!isChecking)
            setEnabled(true);
    };
    showState();
    connect(&checker, &UpdateChecker::changed, this, showState);
    connect(this, &Button::clicked, this, [this, &checker] {
        setEnabled(false);
        start(UpdateAlerts::checkAndReport(&checker, this), "checking for updates");
    });
}
