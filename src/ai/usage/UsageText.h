#pragma once

#include "ai/usage/UsageTrackingStore.h"

/// Formats amounts for the user.
namespace UsageText {
/// US dollars, with enough digits for small amounts: "$12.30", "$0.0042".
QString money(double dollars);

/// What the requests cost, as far as that's known.
QString cost(const UsageTotals& used);

/// Shortens large numbers: "812", "38K", "2.1M".
QString count(qint64 number);
} // namespace UsageText
