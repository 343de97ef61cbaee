#pragma once

#include <QLocale>
#include <QMap>

/// The files of the engine, the voice detector, or a model: a section in scripts/speech/files.txt.
struct SpeechFiles
{
    QString name;
    QString type;                     ///< a model's architecture, such as "moonshine"; empty for other files
    QStringList languages;            ///< that a model knows, such as "en"; empty for other files
    QMap<QString, QByteArray> hashes; ///< SHA-256 in hex, by file name
    QString folder;                   ///< empty if any of the files is missing

    /// All sections, each with the first of these folders that contains its files.
    static QList<SpeechFiles> find(const QStringList& folders);

    bool isPresent() const { return !folder.isEmpty(); }
    /// Reads all files, and logs the first one that differs from the list.
    bool isIntact() const;
    /// Takes a language such as "en-US".
    bool knows(const QString& language) const;
    QByteArray path(const char* file) const;
};
