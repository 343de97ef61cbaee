#include "app/DesktopSession.h"

#include <gtest/gtest.h>
#include <QApplication>
#include <QSessionManager>
#include <QWidget>

TEST(DesktopSessionTest, DoesNotQuitWhileSavingTheSession)
{
    DesktopSession session;
    std::string heard;
    QObject::connect(&session, &DesktopSession::savingRequested, [&] { heard += "save "; });
    QObject::connect(&session, &DesktopSession::ended, [&] { heard += "end"; });
    auto* const manager = qApp->findChild<QSessionManager*>();
    ASSERT_TRUE(manager);

    Q_EMIT qApp->commitDataRequest(*manager);
    Q_EMIT qApp->saveStateRequest(*manager);
    EXPECT_EQ(heard, "save ");
    EXPECT_EQ(manager->restartHint(), QSessionManager::RestartNever);

    // By default, Qt would close all windows and end the event loop, and Quorin couldn't shut down properly.
    QWidget window;
    window.show();
    QEvent end(QEvent::Quit);
    QCoreApplication::sendEvent(qApp, &end);
    EXPECT_EQ(heard, "save end");
    EXPECT_TRUE(window.isVisible());
}
