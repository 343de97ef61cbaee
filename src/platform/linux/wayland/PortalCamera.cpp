#include "platform/linux/wayland/PortalCamera.h"

#include "base/Error.h"
#include "base/Log.h"
#include "platform/linux/wayland/Portal.h"
#include "platform/linux/wayland/ShellWindows.h"
#include "platform/Workspace.h"

#include <QFile>
#include <QGuiApplication>
#include <QPainter>
#include <QScreen>
#include <QUrl>
#include <QWindow>

using namespace Qt::StringLiterals;

namespace {
/// Returns a null image if the user or the desktop refuses.
Task<QImage> pictureOfScreen()
{
    QString path;
    try {
        const Portal::Answer answer = co_await Portal::shared().ask(u"Screenshot"_s, u"Screenshot"_s, {QString()}, {});
        path = answer.results.value(u"uri"_s).toUrl().toLocalFile();
    } catch (const Error& error) {
        logLine(u"The desktop can't take a picture: "_s + error.message());
    }
    if (path.isEmpty())
        co_return QImage();
    // The desktop saves the screenshot with the user's own pictures, so delete it.
    co_return co_await onWorker([path] {
        QImage picture(path);
        QFile::remove(path);
        return picture;
    });
}

/// What covers a window. Returns nothing if the window isn't on the visible desktop, or if a notification is in front
/// of it, which may contain a login code.
std::optional<QList<QRect>> areasCovering(const Application& application)
{
    if (ShellWindows::shared().showsNotification())
        return std::nullopt;
    QList<QRect> covers;
    for (const QWindow* const window : QGuiApplication::topLevelWindows()) {
        if (window->isVisible() && window->flags().testFlag(Qt::BypassWindowManagerHint)) // not in the list below
            covers << window->frameGeometry();
    }
    for (const Application& shown : Workspace::shared().shownApplications()) { // topmost first
        if (shown.window == application.window)
            return covers;
        covers << Workspace::shared().geometry(shown);
    }
    return std::nullopt;
}
} // namespace

Task<> PortalCamera::askPermission()
{
    co_await pictureOfScreen();
}

Task<QImage> PortalCamera::picture(Application application)
{
    if (application.window < ShellWindows::firstNonX11Number)
        co_return co_await LinuxWindowCamera::picture(application);
    const QRect windowArea = Workspace::shared().geometry(application);
    const std::optional<QList<QRect>> covers = areasCovering(application);
    if (windowArea.isEmpty() || !covers)
        co_return QImage();
    QImage screen = co_await pictureOfScreen();
    const std::optional<QList<QRect>> newCovers = areasCovering(application);
    if (screen.isNull() || !newCovers)
        co_return QImage();
    const QRect desktop = QGuiApplication::primaryScreen()->virtualGeometry();
    const double scale = double(screen.width()) / desktop.width();
    const auto toPixels = [&](const QRect& area) {
        return QRect((area.topLeft() - desktop.topLeft()) * scale, area.size() * scale);
    };
    QPainter painter(&screen);
    for (const QRect& cover : *covers + *newCovers)
        painter.fillRect(toPixels(cover), Qt::white);
    painter.end();
    co_return screen.copy(toPixels(windowArea) & screen.rect());
}
