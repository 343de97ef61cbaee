#include "codegen/names/AppIdentifier.h"

#include "codegen/names/JavaKeywords.h"

#include <QRegularExpression>

using namespace Qt::StringLiterals;

QString AppIdentifier::ascii(const QString& appName)
{
    return appName.normalized(QString::NormalizationForm_KD).removeIf([](QChar character) { return character > u'~'; });
}

QString AppIdentifier::usable(const QString& identifier, const QStringList& keywords, const QString& app)
{
    if (identifier.isEmpty() || identifier.front().isDigit())
        return app + identifier;
    return (javaKeywords() + keywords).contains(identifier, Qt::CaseInsensitive) ? identifier + app : identifier;
}

QString AppIdentifier::packageName(const QString& appName, const QStringList& keywords)
{
    static const QRegularExpression gap(u"[ -]"_s);
    static const QRegularExpression unfit(u"[^a-z0-9_]"_s);
    static const QRegularExpression leadingGaps(u"^_+"_s);
    return usable(ascii(appName).toLower().replace(gap, u"_"_s).remove(unfit).remove(leadingGaps), keywords);
}

bool AppIdentifier::isBundleId(const QString& text)
{
    static const QRegularExpression form(uR"(\A[\w-]+(\.[\w-]+)*\z)"_s);
    return text.contains(form);
}
