#pragma once

#include "platform/Application.h"

#include <QStringList>

struct ScreenshotFolder
{
    QString path;
    bool isShared = false; ///< other pictures are saved here too, as in the pictures folder

    bool operator==(const ScreenshotFolder&) const = default;
};

/// The habits of the desktops' own screenshot tools.
namespace ScreenshotTools {
/// Where they save: the usual folders, which need not exist yet, and those that the user has set in them.
QList<ScreenshotFolder> folders();

/// Where the files lie in which the tools note their folders.
QStringList settingsFolders();

/// Whether a file name begins as one of theirs does. For any thread.
bool isScreenshotName(const QString& name);

bool isTool(const Application& application);
} // namespace ScreenshotTools
