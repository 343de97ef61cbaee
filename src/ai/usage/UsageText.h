#pragma once

#include "ai/usage/UsageTrackingStore.h"

/// Amounts as the user reads them.
namespace UsageText {
/// US dollars with as many digits as a small amount needs: "$12.30", "$0.0042".
QString money(double dollars);

/// What the requests cost, as far as it is known.
QString cost(const UsageTotals& used);

/// Large counts in few digits: "812", "38K", "2.1M".
QString count(qint64 number);
} // namespace UsageText
