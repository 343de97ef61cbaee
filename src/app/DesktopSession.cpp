#include "app/DesktopSession.h"

#include <QGuiApplication>
#include <QSessionManager>

DesktopSession::DesktopSession()
{
    connect(qApp, &QGuiApplication::commitDataRequest, this, &DesktopSession::savingRequested);
    // The "Start at login" setting decides whether Quorin starts. If the saved session started it, too, that second
    // start would open the settings at every login.
    connect(qApp, &QGuiApplication::saveStateRequest, this,
            [](QSessionManager& manager) { manager.setRestartHint(QSessionManager::RestartNever); });
    qApp->installEventFilter(this);
}

bool DesktopSession::eventFilter(QObject* receiver, QEvent* event)
{
    if (event->type() != QEvent::Quit || receiver != qApp)
        return false;
    Q_EMIT ended();
    return true;
}
