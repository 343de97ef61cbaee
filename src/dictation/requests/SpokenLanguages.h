#pragma once

#include <optional>
#include <QList>
#include <QString>

/// A language that is named in a text.
struct SpokenLanguage
{
    QString name; ///< as Quorin shows it, such as "Chinese (Mandarin)"
    qsizetype start;
    qsizetype end;   ///< after the words that name it
    bool isAskedFor; ///< for example in "to French"
};

/// In the order in which the text names them.
QList<SpokenLanguage> findSpokenLanguages(const QString& text);

/// If the text names several languages, this is the one it asks for ("from German to French"). If it doesn't ask for
/// any, it's the one with the longest name.
std::optional<SpokenLanguage> findSpokenLanguage(const QString& text);

/// Whether the text names a language. The names may be in any of the most common languages: "auf Englisch," "in
/// inglese."
bool mentionsLanguage(const QString& text);
