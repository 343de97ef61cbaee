#pragma once

#include <QLocale>
#include <QMap>

/// The files of the engine, the voice detector or a model: a section of scripts/speech/files.txt.
struct SpeechFiles
{
    QString name;
    QString type;                   ///< of a model
    QStringList languages;          ///< of a model, such as "en"
    QMap<QString, QByteArray> sums; ///< SHA-256 in hex, by file name
    QString folder;                 ///< empty when any of the files is missing

    /// All sections, each with the first of these places that has its files.
    static QList<SpeechFiles> find(const QStringList& places);

    bool isThere() const { return !folder.isEmpty(); }
    /// Reads all files, and logs the first that isn't as listed.
    bool isIntact() const;
    /// Of a language such as "en-US".
    bool knows(const QString& language) const;
    QByteArray path(const char* file) const;
};
