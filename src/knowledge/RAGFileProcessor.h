#pragma once

#include <QStringList>
#include <stop_token>

/// Finds the files of a source, reads them, and splits them into passages. Every function blocks. Failures are
/// RAGErrors.
namespace RAGFileProcessor {

struct TextFile
{
    QString path;
    qint64 changed = 0; ///< when its content or metadata last changed, in milliseconds
};

struct SourceFiles
{
    QList<TextFile> textFiles; ///< sorted by name
    qsizetype otherFileCount = 0;
    QString mountPoint = {};  ///< of the drive that the path is on
    QString fingerprint = {}; ///< a hash that changes when a text file is added, changed, or removed
};

/// Finds the file at this path, or all files in this folder and below. Skips hidden folders, folders of tools, and
/// links to folders. If it's stopped, the list is incomplete.
SourceFiles discoverFiles(const QString& path, std::stop_token stop = {});

/// The fingerprint of the files at this path. Doesn't open any file. Empty if the path can't be read.
QString fingerprint(const QString& path);

/// Whether a drive is connected.
bool isMounted(const QString& mountPoint);

/// Reads the text of a regular file of up to 100 MB.
QString readFile(const QString& path);

struct TextChunk
{
    QString content;
    qsizetype startOffset = 0; ///< in characters of the normalized text
    qsizetype endOffset = 0;
};

/// Splits text into overlapping passages of about a paragraph, which end at natural breaks. Repeated spaces and empty
/// lines are reduced.
QList<TextChunk> chunkText(const QString& text);

} // namespace RAGFileProcessor
