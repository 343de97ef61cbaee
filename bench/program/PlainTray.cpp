#include <QApplication>
#include <QSystemTrayIcon>

/// The smallest possible Qt program with a tray icon. `StartBench` compares Quorin with it.
int main(int argc, char* argv[])
{
    QApplication application(argc, argv);
    QPixmap blue(32, 32);
    blue.fill(Qt::blue);
    QSystemTrayIcon icon{QIcon(blue)};
    icon.show();
    return QApplication::exec();
}
