#pragma once

#include <QString>

/// Removes blank lines before the text and whitespace after it. The first line keeps its indentation, because it may
/// be code.
QString withoutOuterBlankLines(QStringView text);

/// Returns the answer alone, without blank lines around it and without the reasoning between "<think>" and "</think>".
/// Empty if the reply was cut off during the reasoning. If the user's own text contains such tags, they're part of the
/// answer.
QString withoutReasoning(const QString& reply, const QString& userText = {});
