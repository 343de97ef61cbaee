#pragma once

#include <QString>

/// Without blank lines before the text and white space behind it. Its first line may be code, and keeps its
/// indentation.
QString withoutBlankEnds(QStringView text);

/// The answer alone: without blank ends, and the reasoning between "<think>" and "</think>" before it. Empty when it
/// was cut off before it came to an answer. The tags that the user's own text holds belong to the answer.
QString withoutReasoning(const QString& reply, const QString& own = {});
