#pragma once

#include "base/Task.h"

namespace ScreenshotRenameService {
/// Waits until a new screenshot is written, gives it a name that says what is on it, and tells the user. Without a
/// model or anything to read it is named after the application and the time, and so is a private one, which isn't read.
/// False when it keeps its name: after a stop, when the user has renamed or deleted it meanwhile, or when it can't be
/// moved.
Task<bool> processScreenshot(QString path, QString appName, bool isPrivate, std::stop_token stop = {});
} // namespace ScreenshotRenameService
