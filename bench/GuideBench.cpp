#include "base/text/Translations.h"
#include "guide/UserGuideWindowController.h"
#include "Seconds.h"
#include "ui/labels/Label.h"

#include <cstdio>
#include <QApplication>
#include <QListWidget>
#include <QTemporaryDir>
#include <QWindow>

namespace {
/// Milliseconds until the work is done and painted, by the clock and of the processor.
void measure(const char* what, const std::function<void()>& work)
{
    const std::clock_t before = std::clock();
    const double passed = seconds([&] {
        work();
        for (int turn = 0; turn < 3; ++turn)
            QCoreApplication::processEvents();
    });
    std::printf("%s: %.0f ms, %.0f ms of the processor\n", what, 1000 * passed,
                1000.0 * double(std::clock() - before) / CLOCKS_PER_SEC);
}

void show(QWidget& window)
{
    bringToFront(window);
    while (!window.windowHandle()->isExposed())
        QCoreApplication::processEvents(QEventLoop::WaitForMoreEvents);
}
} // namespace

// Needs a screen: tests/support/with-x build/bench/bench/GuideBench
int main(int argc, char** argv)
{
    const QTemporaryDir data;
    qputenv("XDG_DATA_HOME", data.path().toLocal8Bit());
    const QApplication application(argc, argv);
    installTranslations();
    Theme::applyAppearance();

    // The guide is opened from the settings, so it is never the program's first window.
    Label settings(QStringLiteral("Settings"));
    show(settings);

    QWidget empty;
    empty.resize(900, 650);
    measure("an empty window", [&] { show(empty); });
    std::optional<UserGuideWindowController> guide;
    measure("the guide", [&] { show(guide.emplace()); });

    auto* sidebar = guide->findChild<QListWidget*>();
    QListWidgetItem* longest = sidebar->findItems(qtTrId("userGuide.commandsReference"), Qt::MatchExactly).first();
    for (int round = 0; round < 3; ++round) {
        measure("to the Commands Reference", [&] { sidebar->setCurrentItem(longest); });
        measure("back", [&] { sidebar->setCurrentRow(0); });
    }
}
