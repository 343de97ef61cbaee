#pragma once

#include <QStringList>

/// What people call their email, as part of a regular expression.
inline constexpr QStringView emailNames = u"(?:e-?mails?|mails?|inbox|mailbox)";

/// Returns all words with at least `minLength` letters, in order and in lowercase. If a writing system doesn't use
/// spaces, each character is a word. Numbers aren't included, because people say them as words, and models write them
/// as digits.
QStringList wordsIn(const QString& text, qsizetype minLength = 1);

/// Whether one of the words begins like this one: "thanks" and "thank", "gonna" and "going".
bool containsSimilarWord(const QStringList& words, const QString& word);

/// How many of the words are also among the others.
qsizetype countShared(const QStringList& words, const QStringList& others);
/// Whether at least three out of four words are among the others.
bool areMostlyIn(const QStringList& words, const QStringList& others);
/// Whether each text has nearly all of the other one's words.
bool haveSameWords(const QString& one, const QString& other);
