#pragma once

#include "updates/UpdateChecker.h"

namespace UpdateAlerts {

/// Offers the available update, even if the user has skipped it before, and does what the user chooses.
Task<> showUpdateNotification(UpdateChecker* checker, QWidget* parent);

/// Checks now, and shows the result.
Task<> checkAndReport(UpdateChecker* checker, QWidget* parent);

/// The new and the current version: "Version 2.4 is available. You have 2.3."
QString versionLine(const UpdateInfo& update);

} // namespace UpdateAlerts
