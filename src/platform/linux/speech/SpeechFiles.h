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
    QStringList folders;              ///< that contain all of these files

    /// All sections, each with those of the folders that contain its files.
    static QList<SpeechFiles> find(const QStringList& folders);

    bool isPresent() const { return !folders.isEmpty(); }
    /// Drops folders until the files in the first one are intact. Returns false if no folder is left.
    bool verify();
    /// Takes a language such as "en-US".
    bool knows(const QString& language) const;
    /// The path in the first folder.
    QByteArray path(const char* file) const;
};
