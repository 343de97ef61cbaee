#pragma once

#include <QString>

/// Placed next to emphasis marks that the parser would otherwise ignore. This character isn't part of the text.
constexpr QChar wordJoiner(0x2060);

/// Rewrites a model's answer as valid CommonMark: models forget fences and blank lines, and use marks as ordinary
/// characters. If `isRich` is false, only headings, top-level bullets, bold text, and code are recognized.
QString toCommonMark(const QString& answer, bool isRich);
