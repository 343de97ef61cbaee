#pragma once

#include "base/Task.h"

namespace ScreenshotRenameService {
/// Waits until a new screenshot is complete, names it after its content, and tells the user. Private screenshots aren't
/// read, but named after the application and the time. So are others if there's no model, or nothing in them can be
/// read. Returns false if the file keeps its name: after a stop, if it's an old screenshot that was copied here, if the
/// user has renamed or deleted it in the meantime, or if it can't be moved.
Task<bool> processScreenshot(QString path, QString appName, bool isPrivate, std::stop_token stop = {});
} // namespace ScreenshotRenameService
