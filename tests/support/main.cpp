#include "base/text/Translations.h"
#include "support/TemporaryHome.h"

#include <gtest/gtest.h>
#include <QApplication>

/// Every test process has its own empty home folder. It only has a screen if it's started with an X server.
int main(int argc, char* argv[])
{
    const TemporaryHome home;
    if (!qEnvironmentVariableIsSet("QT_QPA_PLATFORM"))
        qputenv("QT_QPA_PLATFORM", "offscreen");
    // Qt may connect to the session bus at the start, and never to another one.
    const bool hasDesktop = qEnvironmentVariableIsSet("DESKTOP_BUS");
    qputenv("DBUS_SESSION_BUS_ADDRESS", hasDesktop ? qgetenv("DESKTOP_BUS") : "unix:path=/nonexistent");
    qputenv("GIO_USE_VFS", "local");          // a desktop's own module doesn't free its memory
    qputenv("QT_NO_XDG_DESKTOP_PORTAL", "1"); // or Qt would look for the bus before a test has created one

    testing::InitGoogleTest(&argc, argv);
    QApplication application(argc, argv);
    QCoreApplication::setApplicationName(QStringLiteral("Quorin"));
    installTranslations();
    return RUN_ALL_TESTS();
}
