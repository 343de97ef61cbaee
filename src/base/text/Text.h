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

// Turkish has an I without a dot, and one with it. Qt gives that a second dot in small letters, which nobody can type.

QString inLowerCase(const QString& text);
/// For comparing texts in which letter case doesn't count: I, ı, İ and i are the same.
QString caseFolded(const QString& text);
/// Whether a text holds the other, in any letter case.
bool containsInAnyCase(const QString& text, const QString& part);

/// Whether it ends in the question mark of any script, such as "؟" and "？". That of Greek is typed as a semicolon.
bool endsInQuestionMark(const QString& text);

/// Where the first `count` characters begin, and behind them where the last one ends, in code units.
QList<qsizetype> characterBoundaries(QStringView text, qsizetype count);

/// Without the characters that turn the writing direction round, also for what others write behind the text.
QString withoutDirectionChanges(QString text);

/// How often this code unit stands in a row, at most: a mark of one more can't be part of the text.
qsizetype longestRun(QStringView text, QChar unit);
