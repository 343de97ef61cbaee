#pragma once

#include <QList>
#include <QString>

// Text as people count it: a character is what they see as one (a grapheme cluster), however many code units it takes.

qsizetype characterCount(QStringView text);

/// The first `count` characters, or the whole text when it has no more.
QString firstCharacters(QStringView text, qsizetype count);

/// The first `count` characters, with `mark` behind them if the text had more.
QString shortened(const QString& text, qsizetype count, QStringView mark = u"…");
/// `shortened` with a bound on the size too, for a text from outside: one character can have any number of marks.
QString boundedText(const QString& text, qsizetype count, QStringView mark = u"…");

/// Where the first `count` characters begin, and behind them where the last one ends, in code units.
QList<qsizetype> characterBoundaries(QStringView text, qsizetype count);

/// How often this code unit stands in a row, at most: a mark of one more can't be part of the text.
qsizetype longestRun(QStringView text, QChar unit);
