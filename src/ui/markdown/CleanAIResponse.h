#pragma once

#include <QString>

/// Removes a label ("Assistant:") or an announcement ("Sure, here's a concise answer to your question:") from the start
/// of an answer.
QString cleanAIResponse(const QString& response);
