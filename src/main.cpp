#include "base/Translations.h"

#include <QApplication>

int main(int argc, char* argv[])
{
    QApplication application(argc, argv);
    installTranslations();
    return 0;
}
