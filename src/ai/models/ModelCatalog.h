#pragma once

#include "config/AIProvider.h"

#include <optional>
#include <QDate>

/// The vendors' models: which one is asked unless told otherwise, and what they cost. The user's own machines cost
/// nothing.
namespace ModelCatalog {

/// Empty for a provider that offers what is installed, not a catalogue of its own.
QString defaultModel(AIProvider provider);

/// Under which the user's settings can name another default model of this vendor, as vendors retire theirs:
/// "groqModel".
QString settingName(AIProvider provider);

/// US dollars for one request; nothing when the price of this model isn't known.
std::optional<double> cost(AIProvider provider, const QString& model, qint64 inputTokens, qint64 outputTokens);

/// When the prices were last compared with what the vendors publish.
QDate pricesDate();

} // namespace ModelCatalog
