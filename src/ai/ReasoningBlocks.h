#pragma once

#include <QString>

/// The answer alone: without the reasoning between "<think>" and "</think>", blank lines before it and white space
/// behind it. Its first line keeps its indentation, as code needs it. Empty when it was cut off before it came to an
/// answer.
QString withoutReasoning(const QString& reply);
