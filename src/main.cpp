#include "app/AppDelegate.h"
#include "app/SingleInstance.h"
#include "app/TestMode.h"
#include "base/Translations.h"
#include "panel/MenuBarPopover.h"

#include <QApplication>
#include <QStandardPaths>

int main(int argc, char* argv[])
{
    const bool runsJob = TestMode::isWanted(argc, argv);
    if (runsJob)
        qputenv("QT_QPA_PLATFORM", "offscreen");
    QApplication application(argc, argv);
    QCoreApplication::setApplicationName(QStringLiteral("Quorin"));
    QCoreApplication::setApplicationVersion(QStringLiteral(VERSION));
    QApplication::setDesktopFileName(QStringLiteral("quorin"));
    QApplication::setQuitOnLastWindowClosed(false);
    installTranslations();
    if (runsJob)
        return TestMode::run(QCoreApplication::arguments());

    SingleInstance instance(QStandardPaths::writableLocation(QStandardPaths::RuntimeLocation));
    if (!instance.begin())
        return 0;

    AppDelegate delegate;
    QObject::connect(&instance, &SingleInstance::startedAgain, &delegate, [] { MenuBarPopover::shared().open(); });
    delegate.startUp();
    return QApplication::exec();
}
