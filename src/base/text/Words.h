#pragma once

#include <QStringList>

/// The words with at least so many letters, in small ones and in their order. A letter of a script without blanks is a
/// word. Numbers are none: people speak them as words, and models write digits.
QStringList wordsIn(const QString& text, qsizetype shortest = 1);

/// Whether one of the words is like this one: "thanks" and "thank", "gonna" and "going".
bool holdsAlike(const QStringList& words, const QString& word);

/// How many of the words are among the others as they are.
qsizetype countShared(const QStringList& words, const QStringList& others);
/// Whether at least three of four words are among the others.
bool areMostlyIn(const QStringList& words, const QStringList& others);
/// Whether each text has nearly all words of the other.
bool haveSameWords(const QString& one, const QString& other);
