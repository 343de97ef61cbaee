#pragma once

#include <QString>

/// The answer alone, trimmed: without what a model thought aloud between "<think>" and "</think>". Empty when it was
/// cut off before it came to an answer.
QString withoutReasoning(const QString& reply);
