#pragma once

#include <QStringList>
#include <stop_token>

/// From a source's path to the passages of its files. Every function blocks; failures are RAGErrors.
namespace RAGFileProcessor {

struct SourceFiles
{
    QStringList texts; ///< by name
    qsizetype others = 0;
};

/// The files at and below a path. Hidden folders, those of tools and links to folders are not entered. A stop leaves
/// the list incomplete.
SourceFiles discoverFiles(const QString& path, std::stop_token stop = {});

/// The text of a regular file of up to 100 MB.
QString readFile(const QString& path);

struct TextChunk
{
    QString content;
    qsizetype startOffset = 0; ///< in characters of the normalised text
    qsizetype endOffset = 0;
};

/// Overlapping passages of about a paragraph that end at natural breaks, with runs of spaces and empty lines shrunk.
QList<TextChunk> chunkText(const QString& text);

} // namespace RAGFileProcessor
