/*
 * Keeps one translator with the English texts, used both as an installed language and for direct
 * lookups.
 */
#include "base/text/Translations.h"

#include <QCoreApplication>
#include <QTranslator>

namespace {
QTranslator& english()
{
    // Created on first use and never deleted, so the reference stays valid.
    static QTranslator* const translator = [] {
        auto* created = new QTranslator;
        if (!created->load(QStringLiteral(":/i18n/quorin_en.qm")))
            qWarning("The English texts are missing");
        return created;
    }();
    return *translator;
}
} // namespace

void installTranslations()
{
    QCoreApplication::installTranslator(&english());
}

QString englishText(const char* id)
{
    return english().translate(nullptr, id);
}
