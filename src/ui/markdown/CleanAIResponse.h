#pragma once

#include <QString>

/// The answer without a label ("Assistant:") or an announcement ("Sure, here's a concise answer to your question:")
/// before it.
QString cleanAIResponse(const QString& response);
