#pragma once

#include <compare>
#include <optional>
#include <QMap>
#include <QString>

/// The contents of version.json. updates/README.md describes its keys.
struct UpdateInfo
{
    QString latest; ///< the newest version: "2.4"
    QString downloadURL;
    QString releaseNotes;
    QMap<QString, QString> localizedReleaseNotes;
    std::optional<QString> minimumVersion;
    QString releaseDate;
    std::optional<QString> signature;

    /// Throws an UpdateError if a required key is missing or any has the wrong type.
    static UpdateInfo fromJson(const QByteArray& text);

    /// The notes in the first of the user's languages that is available, otherwise in English, otherwise in any
    /// language. Empty if there are no notes.
    QString resolvedReleaseNotes() const;
};

/// Compares the numbers between the dots. Missing ones count as 0, and parts that aren't numbers are ignored.
std::strong_ordering compareVersions(const QString& one, const QString& other);
