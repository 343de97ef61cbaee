/*
 * Looks up default models and prices in a JSON resource that is built into the program. `catalog`
 * parses it once, `entry` picks a provider's part, and the public functions read their values from
 * there. Only the default model can be replaced in the settings file.
 */
#include "ai/models/ModelCatalog.h"

#include "base/Files.h"
#include "base/Json.h"
#include "config/Settings.h"

#include <QRegularExpression>

using namespace Qt::StringLiterals;

namespace {
const QJsonObject& catalog()
{
    static const QJsonObject catalog = Json::parseObject(readFile(u":/ai/models.json"_s));
    return catalog;
}

// An unknown provider gives an empty object, so lookups in it find nothing instead of failing.
QJsonObject entry(AIProvider provider)
{
    return catalog()[u"providers"][info(provider).name].toObject();
}

/// A dated release costs the same as its model, unless it has its own price: "gpt-4o-2024-11-20" is a "gpt-4o", but
/// "gpt-4o-audio" and "gpt-4o-2" are different models.
QJsonObject priceOf(const QString& model, const QJsonObject& prices)
{
    static const QRegularExpression releaseDate(u"-(\\d{8}|\\d{4}-\\d\\d-\\d\\d)$"_s);
    // An exact name wins. Only then is the date cut off, from a copy because `remove` changes the
    // string.
    return prices[prices.contains(model) ? model : QString(model).remove(releaseDate)].toObject();
}
} // namespace

QString ModelCatalog::defaultModel(AIProvider provider)
{
    // Trimmed, so that a setting of only spaces counts as not set.
    const QString chosenModel = Settings::shared().file().value(settingName(provider), QString()).trimmed();
    return chosenModel.isEmpty() || info(provider).keyAccount.isEmpty() ? entry(provider)[u"defaultModel"].toString()
                                                                        : chosenModel;
}

QString ModelCatalog::settingName(AIProvider provider)
{
    return info(provider).name.toString() + u"Model"_s;
}

std::optional<double> ModelCatalog::cost(AIProvider provider, const QString& model, qint64 inputTokens,
                                         qint64 outputTokens)
{
    if (info(provider).keyAccount.isEmpty())
        return 0;
    const QJsonObject price = priceOf(model, entry(provider)[u"prices"].toObject());
    // An unknown price must not look like a free request.
    if (price.isEmpty())
        return std::nullopt;
    constexpr double million = 1e6;
    // At prices of 2 for input and 8 for output, 2,000 and 500 tokens cost 0.004 + 0.004 = 0.008
    // dollars. A missing field adds 0.
    return price[u"request"].toDouble() + double(inputTokens) / million * price[u"input"].toDouble() +
           double(outputTokens) / million * price[u"output"].toDouble();
}

QDate ModelCatalog::pricesDate()
{
    return QDate::fromString(catalog()[u"date"].toString(), Qt::ISODate);
}
