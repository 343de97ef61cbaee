#pragma once

#include "platform/Application.h"

#include <QList>

struct ScreenshotFolder
{
    QString path;
    bool isShared = false; ///< other pictures are saved here too, as in the pictures folder

    bool operator==(const ScreenshotFolder&) const = default;
};

/// The habits of the desktops' own screenshot tools.
namespace ScreenshotTools {
/// Where they save: the folders that the user has set in them, else the usual ones, which need not exist yet.
QList<ScreenshotFolder> folders();

/// Whether a file name begins as one of theirs does. For any thread.
bool isScreenshotName(const QString& name);

bool isTool(const Application& application);
} // namespace ScreenshotTools
