#pragma once

#include <optional>
#include <QList>
#include <QString>

/// A language that somebody named in a text.
struct SpokenLanguage
{
    QString name; ///< as Quorin shows it: "Chinese (Mandarin)"
    qsizetype start;
    qsizetype end;   ///< behind the words that named it
    bool isAskedFor; ///< as in "to French"
};

/// In the order of the text.
QList<SpokenLanguage> findSpokenLanguages(const QString& text);

/// Of several languages the one that the text asks for ("from German to French"), else the longest name.
std::optional<SpokenLanguage> findSpokenLanguage(const QString& text);

/// Whether a text names a language, in any of those that most people speak: "auf Englisch", "in inglese".
bool namesLanguage(const QString& text);
