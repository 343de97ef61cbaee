#include "BenchApplication.h"
#include "panel/MenuBarPopover.h"
#include "ui/Theme.h"

#include <algorithm>
#include <cstdio>
#include <QElapsedTimer>
#include <QScreen>

// Compares the settings with an empty window of the same size, from the click until it's on the screen. Run it under
// tests/support/with-x.
namespace {
/// The milliseconds until the window is visible.
double timeToOpen(QWidget& window, const std::function<void()>& open)
{
    const auto isOnScreen = [&window] {
        // Near its lower right corner, every window shows only its background.
        const QPoint place = window.geometry().bottomRight() - QPoint(20, 20);
        const QImage picture = QGuiApplication::primaryScreen()->grabWindow(0, place.x(), place.y(), 1, 1).toImage();
        return picture.pixelColor(0, 0) == QColor(Theme::Color::window);
    };
    QElapsedTimer time;
    time.start();
    open();
    while (!isOnScreen())
        QApplication::processEvents();
    const double milliseconds = double(time.nsecsElapsed()) / 1e6;

    window.hide();
    while (isOnScreen())
        QApplication::processEvents();
    return milliseconds;
}
} // namespace

int main(int argc, char* argv[])
{
    const BenchApplication application(argc, argv);

    QWidget empty(nullptr, Qt::Tool | Qt::FramelessWindowHint);
    empty.setGeometry(100, 100, 650, 640);
    const auto openEmpty = [&empty] { empty.show(); };
    const auto openSettings = [] { MenuBarPopover::shared().open(); };
    const double firstEmpty = timeToOpen(empty, openEmpty);
    const double first = timeToOpen(MenuBarPopover::shared(), openSettings);
    double laterEmpty = 1e9;
    double later = 1e9;
    for (int round = 0; round < 20; ++round) {
        laterEmpty = std::min(laterEmpty, timeToOpen(empty, openEmpty));
        later = std::min(later, timeToOpen(MenuBarPopover::shared(), openSettings));
    }
    printf("first opening: %.0f ms against %.0f ms, %.1f times\n", first, firstEmpty, first / firstEmpty);
    printf("later: %.1f ms against %.1f ms, %.1f times\n", later, laterEmpty, later / laterEmpty);
}
