#include "platform/ScreenshotTools.h"

#include "base/Files.h"

#include <algorithm>
#include <libintl.h>
#include <QDir>
#include <QRegularExpression>
#include <QStandardPaths>
#include <QUrl>

using namespace Qt::StringLiterals;

namespace {
struct FolderSetting
{
    QStringView file; ///< in ~/.config
    QStringView key;
    bool isLastUsed = false; ///< the tool remembers where it saved last, which may be any of the user's folders
};

constexpr FolderSetting folderSettings[] = {
    {u"spectaclerc", u"defaultSaveLocation"},
    {u"xfce4/xfce4-screenshooter", u"screenshot_dir", true},
};

constexpr QStandardPaths::StandardLocation sharedPlaces[] = {
    QStandardPaths::PicturesLocation,  QStandardPaths::DesktopLocation,  QStandardPaths::HomeLocation,
    QStandardPaths::DocumentsLocation, QStandardPaths::DownloadLocation, QStandardPaths::TempLocation};

constexpr QStringView toolClasses[] = {u"screenshot", u"screenshooter", u"spectacle", u"flameshot"};

/// A file name that a tool translates into the user's language.
QString translated(const char* tool, const char* english)
{
    bind_textdomain_codeset(tool, "UTF-8");
    return QString::fromUtf8(dgettext(tool, english));
}

/// The folder in this setting, if it's set. Doesn't use QSettings, because that would split a path at its commas.
QString configuredFolder(const FolderSetting& setting)
{
    QFile file(QStandardPaths::locate(QStandardPaths::GenericConfigLocation, setting.file.toString()));
    if (!file.exists() || !file.open(QFile::ReadOnly))
        return {};
    // KDE adds "[$e]" to keys whose values contain variables.
    const QRegularExpression line(uR"(^%1(?:\[\$e\])?=(.+)$)"_s.arg(setting.key), QRegularExpression::MultilineOption);
    QString value = line.match(QString::fromUtf8(file.readAll())).captured(1).trimmed();
    value.replace(u"$HOME"_s, QDir::homePath());
    return QDir::cleanPath(value.startsWith(u"file:") ? QUrl(value).toLocalFile() : expandHome(value));
}

bool isSharedPlace(const QString& path)
{
    return std::ranges::any_of(sharedPlaces,
                               [&](auto place) { return QDir(QStandardPaths::writableLocation(place)) == QDir(path); });
}

QRegularExpression screenshotPattern()
{
    const QString time = uR"(\d{4}-\d{2}-\d{2}[ _]\d{2}-\d{2}-\d{2})"_s;
    QStringList forms{
        uR"(Screenshot \d{4}-\d{2}-\d{2} at \d{1,2}\.\d{2}\.\d{2})"_s,
        uR"(Screenshot_\d{8}_\d{6})"_s, // KDE
    };
    for (const QString& name : {
             u"Screenshot from %s"_s,
             translated("gnome-shell", "Screenshot from %s"),
             translated("gnome-screenshot", "Screenshot from %s.%s").remove(u".%s"_s), // Cinnamon
             translated("gnome-screenshot", "Screenshot from %s - %d.%s").remove(u".%s"_s),
             u"Screenshot at %s"_s,
             translated("mate-utils", "Screenshot at %s.png").remove(u".png"_s),
             translated("mate-utils", "Screenshot at %s - %d.png").remove(u".png"_s),
             u"Screenshot_%s"_s,
             translated("xfce4-screenshooter", "Screenshot") + u"_%s"_s,
         })
        forms << QRegularExpression::escape(name).replace(uR"(\%s)"_s, time).replace(uR"(\%d)"_s, uR"(\d+)"_s);
    return QRegularExpression(u"^(?:%1)"_s.arg(forms.join(u'|')));
}
} // namespace

QList<ScreenshotFolder> ScreenshotTools::folders()
{
    const QDir pictures(QStandardPaths::writableLocation(QStandardPaths::PicturesLocation));
    QList<ScreenshotFolder> folders{{pictures.filePath(translated("gnome-shell", "Screenshots")), false},
                                    {pictures.path(), true}};
    for (const FolderSetting& setting : folderSettings) {
        const QString path = configuredFolder(setting);
        if (QDir::isAbsolutePath(path) && QFileInfo(path).isDir() &&
            std::ranges::find(folders, path, &ScreenshotFolder::path) == folders.end())
            folders << ScreenshotFolder{path, setting.isLastUsed || isSharedPlace(path)};
    }
    return folders;
}

QStringList ScreenshotTools::settingsFolders()
{
    const QDir config(QStandardPaths::writableLocation(QStandardPaths::GenericConfigLocation));
    QStringList folders;
    for (const FolderSetting& setting : folderSettings)
        folders << QFileInfo(config.filePath(setting.file.toString())).path();
    return folders;
}

bool ScreenshotTools::isScreenshotName(const QString& name)
{
    static const QRegularExpression pattern = screenshotPattern();
    return pattern.match(name).hasMatch();
}

bool ScreenshotTools::isTool(const Application& application)
{
    return std::ranges::any_of(toolClasses, [&](QStringView part) {
        return application.nativeIdentifier.contains(part, Qt::CaseInsensitive);
    });
}
