#pragma once

#include <QString>

/// The answer alone, trimmed: without the reasoning between "<think>" and "</think>". Empty when it was
/// cut off before it came to an answer.
QString withoutReasoning(const QString& reply);
