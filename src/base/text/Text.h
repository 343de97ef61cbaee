#pragma once

#include <QList>
#include <QString>

// These functions count characters as people see them (grapheme clusters), no matter how many code units they take.

qsizetype characterCount(QStringView text);

/// Returns the first `count` characters, or the whole text if it's shorter.
QString firstCharacters(QStringView text, qsizetype count);

/// Returns the first `count` characters, followed by `mark` if the text is longer.
QString shortened(const QString& text, qsizetype count, QStringView mark = u"…");
/// Like `shortened`, but also limits the size. Use it for text from outside, in which a single character can have any
/// number of combining marks.
QString boundedText(const QString& text, qsizetype count, QStringView mark = u"…");

// When Qt converts the Turkish letter İ to lowercase, it adds a second dot, which nobody can type. These functions
// remove that dot.

QString inLowerCase(const QString& text);
/// For comparing text regardless of case. I, ı, İ, and i are treated as the same letter.
QString caseFolded(const QString& text);
bool containsIgnoringCase(const QString& text, const QString& part);

/// Whether the text ends with a question mark in any writing system, such as "؟" or "？". In Greek, that's typed as a
/// semicolon.
bool endsInQuestionMark(const QString& text);

/// Returns where each of the first `count` characters begins and, finally, where the last one ends. The positions are
/// in code units.
QList<qsizetype> characterBoundaries(QStringView text, qsizetype count);

/// Removes characters that change the writing direction. They'd also affect whatever comes after the text.
QString withoutDirectionChanges(QString text);

/// The length of the longest run of this character. A delimiter that is one longer can't be part of the text.
qsizetype longestRepetition(QStringView text, QChar character);
