#include "base/text/Translations.h"

#include <gtest/gtest.h>
#include <QApplication>
#include <QTemporaryDir>

/// Every test process has an empty home of its own and, unless it is started under an X server, no screen.
int main(int argc, char* argv[])
{
    const QTemporaryDir home;
    qputenv("HOME", home.path().toUtf8());
    for (const char* name : {"XDG_DATA_HOME", "XDG_CONFIG_HOME", "XDG_CACHE_HOME", "XDG_STATE_HOME"})
        qunsetenv(name);
    if (!qEnvironmentVariableIsSet("QT_QPA_PLATFORM"))
        qputenv("QT_QPA_PLATFORM", "offscreen");
    qputenv("DBUS_SESSION_BUS_ADDRESS", "unix:path=/nonexistent");

    testing::InitGoogleTest(&argc, argv);
    QApplication application(argc, argv);
    QCoreApplication::setApplicationName(QStringLiteral("Quorin"));
    installTranslations();
    return RUN_ALL_TESTS();
}
