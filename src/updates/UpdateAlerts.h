#pragma once

#include "updates/UpdateChecker.h"

namespace UpdateAlerts {

/// Offers the available update, also one that was skipped before, and does what the user chooses.
Task<> showUpdateNotification(UpdateChecker* checker, QWidget* parent);

/// Checks now, and tells what came of it.
Task<> checkAndTell(UpdateChecker* checker, QWidget* parent);

/// "Version 2.4 is available. You have 2.3."
QString versionLine(const UpdateInfo& update);

} // namespace UpdateAlerts
