/*
 * Builds the paths of Quorin's data below the user's data folder, and prepares that folder on each
 * call.
 */
#include "base/AppPaths.h"

#include <filesystem>
#include <QStandardPaths>

using namespace Qt::StringLiterals;

QString AppPaths::supportDirectory()
{
    const QString path = QStandardPaths::writableLocation(QStandardPaths::GenericDataLocation) + u"/Quorin"_s;
    std::error_code ignored;
    const std::filesystem::path folder = path.toStdString();
    std::filesystem::create_directories(folder, ignored);
    // Needed on each call, because create_directories() leaves an existing folder's permissions
    // alone.
    std::filesystem::permissions(folder, std::filesystem::perms::owner_all, ignored);
    return path;
}

QString AppPaths::settingsFile()
{
    return supportDirectory() + u"/settings.json"_s;
}
