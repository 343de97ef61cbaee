/*
 * Turns amounts into short texts with the number format of the user's locale.
 */
#include "ai/usage/UsageText.h"

#include <algorithm>
#include <cmath>
#include <QLocale>

using namespace Qt::StringLiterals;

QString UsageText::money(double dollars)
{
    // For 0.0042, the logarithm is about -2.4, rounded down to -3, which gives 2 zeros and thus 4
    // decimals: two significant digits. Zero has no logarithm.
    const int zeros = dollars > 0 ? int(-std::floor(std::log10(dollars))) - 1 : 0; // after the point: 2 in "0.0042"
    return u'$' + QLocale().toString(dollars, 'f', dollars < 0.1 ? std::clamp(zeros + 2, 2, 6) : 2);
}

QString UsageText::cost(const UsageTotals& used)
{
    // With unpriced requests, the sum is only a lower bound, or says nothing if it's zero.
    if (used.unpricedRequests == 0)
        return money(used.costUSD);
    return used.costUSD > 0 ? qtTrId("usage.costAbove").arg(money(used.costUSD)) : qtTrId("usage.costUnknown");
}

QString UsageText::count(qint64 number)
{
    const auto withUnit = [](double value, const QString& unit) {
        return QLocale().toString(value, 'f', value < 10 ? 1 : 0) + unit;
    };
    if (number >= 1'000'000)
        return withUnit(double(number) / 1e6, u"M"_s);
    if (number >= 10'000)
        return withUnit(double(number) / 1e3, u"K"_s);
    return QLocale().toString(number);
}
