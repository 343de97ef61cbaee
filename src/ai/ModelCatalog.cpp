/*
 * Answers questions about default models and prices from a JSON resource, which is parsed at the
 * first call and then kept. Missing entries turn into empty objects or strings instead of errors.
 */
#include "ai/ModelCatalog.h"

#include "base/Files.h"
#include "base/Json.h"

using namespace Qt::StringLiterals;

namespace {
const QJsonObject& catalog()
{
    static const QJsonObject catalog = Json::parseObject(readFile(u":/ai/models.json"_s));
    return catalog;
}

QJsonObject entry(AIProvider provider)
{
    return catalog()[u"providers"][info(provider).name].toObject();
}

/// A model without a price of its own costs what the longest listed beginning of its name costs: "gpt-4o-2024-11-20" is
/// a "gpt-4o".
QJsonObject priceOf(const QString& model, const QJsonObject& prices)
{
    QString listed;
    for (const QString& name : prices.keys()) {
        if (name.size() > listed.size() && model.startsWith(name))
            listed = name;
    }
    return prices[listed].toObject();
}
} // namespace

QString ModelCatalog::defaultModel(AIProvider provider)
{
    return entry(provider)[u"defaultModel"].toString();
}

std::optional<double> ModelCatalog::cost(AIProvider provider, const QString& model, qint64 inputTokens,
                                         qint64 outputTokens)
{
    const QJsonObject prices = entry(provider)[u"prices"].toObject();
    // A provider without a price list costs nothing, but a model that is missing from an existing
    // list has an unknown cost.
    if (prices.isEmpty())
        return 0;
    const QJsonObject price = priceOf(model, prices);
    if (price.isEmpty())
        return std::nullopt;
    constexpr double million = 1e6;
    // Token prices are per million: at 2 for input and 10 for output, 500,000 and 100,000 tokens
    // cost 1 + 1, plus the fixed price of a request.
    return price[u"request"].toDouble() + double(inputTokens) / million * price[u"input"].toDouble() +
           double(outputTokens) / million * price[u"output"].toDouble();
}

QDate ModelCatalog::pricesDate()
{
    return QDate::fromString(catalog()[u"date"].toString(), Qt::ISODate);
}
