#pragma once

#include <compare>
#include <optional>
#include <QMap>
#include <QString>

/// The manifest version.json; docs/updates.md has its keys.
struct UpdateInfo
{
    QString latest;
    QString downloadURL;
    QString releaseNotes;
    QMap<QString, QString> localizedReleaseNotes;
    std::optional<QString> minimumVersion;
    QString releaseDate;
    std::optional<QString> signature;

    /// Throws an UpdateError when a required key is missing or any has the wrong type.
    static UpdateInfo fromJson(const QByteArray& text);

    /// In the first of the user's languages that there is, else in English, else in any; empty when there are none.
    QString resolvedReleaseNotes() const;
};

/// By their dotted numbers, a missing one counting as 0. A piece that is no number is dropped.
std::strong_ordering compareVersions(const QString& one, const QString& other);
