#include "BenchApplication.h"
#include "guide/UserGuideWindowController.h"
#include "Timing.h"
#include "ui/labels/Label.h"

#include <cstdio>
#include <QListWidget>
#include <QWindow>

namespace {
/// Prints how long it takes until the work is done and painted, both by the clock and in processor time.
void measure(const char* what, const std::function<void()>& work)
{
    const double before = processorMilliseconds(Threads::all);
    const double passed = seconds([&] {
        work();
        for (int turn = 0; turn < 3; ++turn)
            QCoreApplication::processEvents();
    });
    std::printf("%s: %.0f ms, %.0f ms of the processor\n", what, 1000 * passed,
                processorMilliseconds(Threads::all) - before);
}

void show(QWidget& window)
{
    bringToFront(window);
    while (!window.windowHandle()->isExposed())
        QCoreApplication::processEvents(QEventLoop::WaitForMoreEvents);
}
} // namespace

int main(int argc, char* argv[])
{
    const BenchApplication application(argc, argv);

    // The guide is opened from the settings, so it's never the program's first window.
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
