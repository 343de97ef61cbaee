/*
 * Loads the English texts from the resources; the application object must already exist.
 */
#include "base/Translations.h"

#include <QCoreApplication>
#include <QTranslator>

void installTranslations()
{
    auto* english = new QTranslator(qApp);
    if (english->load(QStringLiteral(":/i18n/quorin_en.qm")))
        QCoreApplication::installTranslator(english);
}
