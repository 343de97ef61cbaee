#pragma once

#include "base/Task.h"

namespace ScreenshotRenameService {
/// Waits until a new screenshot is complete, names it after its content, and tells the user. If it's private or can't
/// be read, or if there's no model, it's named after the application and the time instead. Returns its new path. The
/// file keeps its name if a stop was requested, if it's an old screenshot that was copied here, if the user has renamed
/// or deleted it, or if it can't be moved.
Task<QString> processScreenshot(QString path, QString appName, bool isPrivate, std::stop_token stop = {});
} // namespace ScreenshotRenameService
