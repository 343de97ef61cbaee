#include "app/DesktopSession.h"

#include <gtest/gtest.h>
#include <QApplication>
#include <QSessionManager>
#include <QWidget>

TEST(DesktopSessionTest, DoesNotQuitWhileSavingTheSession)
{
    DesktopSession session;
    std::string signalNames;
    QObject::connect(&session, &DesktopSession::savingRequested, [&] { signalNames += "save "; });
    QObject::connect(&session, &DesktopSession::ended, [&] { signalNames += "end"; });
    auto* const manager = qApp->findChild<QSessionManager*>();
    ASSERT_TRUE(manager);

    Q_EMIT qApp->commitDataRequest(*manager);
    Q_EMIT qApp->saveStateRequest(*manager);
    EXPECT_EQ(signalNames, "save ");
    EXPECT_EQ(manager->restartHint(), QSessionManager::RestartNever);

    // By default, Qt would close all windows and end the event loop, and Quorin couldn't shut down properly.
    QWidget window;
    window.show();
    QEvent end(QEvent::Quit);
    QCoreApplication::sendEvent(qApp, &end);
    EXPECT_EQ(signalNames, "save end");
    EXPECT_TRUE(window.isVisible());
}
