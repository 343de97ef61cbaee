#include "app/AppDelegate.h"
#include "app/SingleInstance.h"
#include "app/TestMode.h"
#include "base/AppPaths.h"
#include "base/Error.h"
#include "base/Log.h"
#include "base/text/Translations.h"
#include "panel/MenuBarPopover.h"
#include "platform/LoginItem.h"
#include "platform/Screen.h"

#include <algorithm>
#include <cstdio>
#include <QApplication>
#include <QCommandLineParser>
#include <QLocale>
#include <QStandardPaths>
#include <sys/resource.h>
#include <tuple>

using namespace Qt::StringLiterals;

namespace {
/// Quits after `--help`, `--version`, or an unknown option.
void processOptions(QCommandLineParser& parser)
{
    parser.setApplicationDescription(qtTrId("commandLine.description"));
    parser.addHelpOption();
    parser.addVersionOption();
    parser.addOption({QStringLiteral("test-mode"), qtTrId("commandLine.testMode")});
    parser.addOption({LoginItem::option, qtTrId("commandLine.atLogin")});
    parser.process(*qApp);
}

/// Quorin's windows are in English, so the names of months have to be, too. Numbers and times use the format of the
/// user's country. If there's no English locale for it, the most similar one is used.
void setLocale()
{
    const QLocale locale = QLocale::system();
    if (locale.territory() == QLocale::AnyTerritory)
        return;
    const auto likeness = [&](const QLocale& english) {
        return std::tuple(english.decimalPoint() == locale.decimalPoint(),
                          english.timeFormat(QLocale::ShortFormat) == locale.timeFormat(QLocale::ShortFormat),
                          english.territory() == locale.territory(),
                          english.dateFormat(QLocale::ShortFormat) == locale.dateFormat(QLocale::ShortFormat));
    };
    QLocale::setDefault(std::ranges::max(
        QLocale::matchingLocales(QLocale::English, QLocale::LatinScript, QLocale::AnyTerritory), {}, likeness));
}

int fail(const QString& message)
{
    std::fprintf(stderr, "%s\n", qPrintable(message));
    return 1;
}

void renewLoginItem()
{
    try {
        LoginItem::shared().renew();
    } catch (const Error& error) {
        logLine(u"Failed to renew the login item: "_s + error.message());
    }
}

/// Quorin's memory contains the keys of all encrypted data, which must not end up in a file.
void forbidCoreDumps()
{
    rlimit size;
    if (getrlimit(RLIMIT_CORE, &size) == 0) {
        size.rlim_cur = 0;
        setrlimit(RLIMIT_CORE, &size);
    }
}
} // namespace

int main(int argc, char* argv[])
{
    forbidCoreDumps();
    const bool runsJob = TestMode::isRequested(argc, argv);
    const bool showsWindows = !runsJob && hasScreen();
    // Use X11 even in a Wayland session, because only an X server lets Quorin see other programs' windows and keys.
    const QByteArray usual = qgetenv("QT_QPA_PLATFORM");
    qputenv("QT_QPA_PLATFORM", showsWindows ? "xcb" : "offscreen");
    // Since version 6.10, Qt tells the desktop's portals this name as it starts. After any other call, they refuse it.
    QApplication::setDesktopFileName(QStringLiteral("com.quorin.Quorin"));
    QApplication application(argc, argv);
    if (showsWindows)
        qputenv("QT_QPA_PLATFORM", usual); // for the programs that Quorin starts
    QCoreApplication::setApplicationName(QStringLiteral("Quorin"));
    QCoreApplication::setApplicationVersion(QStringLiteral(VERSION));
    QApplication::setQuitOnLastWindowClosed(false);
    installTranslations();
    setLocale();
    if (runsJob)
        return TestMode::run(QCoreApplication::arguments());
    QCommandLineParser parser;
    processOptions(parser);
    if (const QStringList others = parser.positionalArguments(); !others.isEmpty())
        return fail(qtTrId("commandLine.unknownArgument").arg(others.first()));
    if (!showsWindows)
        return fail(qtTrId("commandLine.noScreen"));

    SingleInstance instance(AppPaths::supportDirectory(),
                            QStandardPaths::writableLocation(QStandardPaths::RuntimeLocation));
    if (!instance.begin()) {
        // The running Quorin may be an older copy, in a folder that the user is about to delete.
        renewLoginItem();
        return 0;
    }

    AppDelegate delegate;
    QObject::connect(&instance, &SingleInstance::startedAgain, &delegate, [] { MenuBarPopover::shared().open(); });
    QObject::connect(&delegate, &AppDelegate::ending, &instance, &SingleInstance::end);
    delegate.startUp(parser.isSet(LoginItem::option));
    return QApplication::exec();
}
