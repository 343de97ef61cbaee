#pragma once

#include "platform/Application.h"

#include <QStringList>

struct ScreenshotFolder
{
    QString path;
    bool isShared = false; ///< contains other pictures, too, like the Pictures folder

    bool operator==(const ScreenshotFolder&) const = default;
};

/// How the desktops' own screenshot tools work.
namespace ScreenshotTools {
/// The folders where these tools save screenshots: the default ones, which may not exist yet, and those that the user
/// has set.
QList<ScreenshotFolder> folders();

/// The folders with the files in which the tools store these settings.
QStringList settingsFolders();

/// Whether a file name starts like a screenshot's. Can be called on any thread.
bool isScreenshotName(const QString& name);

bool isTool(const Application& application);
} // namespace ScreenshotTools
