#pragma once

#include <optional>
#include <QString>

/// A language that somebody named in a text.
struct SpokenLanguage
{
    QString name; ///< as Quorin shows it: "Chinese (Mandarin)"
    qsizetype start;
    qsizetype end; ///< behind the words that named it
};

/// Of several languages the one that the text asks for ("from German to French"), else the longest name.
std::optional<SpokenLanguage> findSpokenLanguage(const QString& text);
