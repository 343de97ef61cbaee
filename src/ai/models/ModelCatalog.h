#pragma once

#include "config/AIProvider.h"

#include <optional>
#include <QDate>

/// The vendors' models: each vendor's default, and the prices. Models on the user's own computers are free.
namespace ModelCatalog {

/// Empty if the provider offers the installed models instead of a fixed list.
QString defaultModel(AIProvider provider);

/// The key in the settings file for replacing this vendor's default model, because vendors retire theirs: "groqModel".
QString settingName(AIProvider provider);

/// US dollars for one request, or nothing if the model's price isn't known.
std::optional<double> cost(AIProvider provider, const QString& model, qint64 inputTokens, qint64 outputTokens);

/// When the prices were last checked against the vendors' price lists.
QDate pricesDate();

} // namespace ModelCatalog
