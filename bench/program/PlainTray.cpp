#include <QApplication>
#include <QSystemTrayIcon>

/// The least that a Qt program with a tray icon can be: what `StartBench` compares Quorin with.
int main(int argc, char* argv[])
{
    QApplication application(argc, argv);
    QPixmap blue(32, 32);
    blue.fill(Qt::blue);
    QSystemTrayIcon icon{QIcon(blue)};
    icon.show();
    return QApplication::exec();
}
