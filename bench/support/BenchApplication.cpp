/*
 * Prepares the environment first and only then creates the QApplication, which reads the platform
 * and bus variables as it starts. That is why the application is an optional, filled in the
 * constructor's body.
 */
#include "BenchApplication.h"

#include "base/text/Translations.h"
#include "ui/Theme.h"

#include <QLoggingCategory>

BenchApplication::BenchApplication(int& argc, char* argv[])
{
    if (!qEnvironmentVariableIsSet("QT_QPA_PLATFORM"))
        qputenv("QT_QPA_PLATFORM", "offscreen");
    qputenv("DBUS_SESSION_BUS_ADDRESS", "unix:path=/nonexistent");
    m_application.emplace(argc, argv);
    QCoreApplication::setApplicationName(QStringLiteral("Quorin"));
    QApplication::setQuitOnLastWindowClosed(false);
    QLoggingCategory::setFilterRules(QStringLiteral("quorin.*=false")); // or the log would bury the results
    installTranslations();
    Theme::applyAppearance();
}
