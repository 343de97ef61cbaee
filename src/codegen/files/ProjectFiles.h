#pragma once

#include "codegen/GenerationRun.h"

/// Adds the lines that the file lacks, except comments. If there's no such file, creates it.
void addMissingLines(const QString& path, const QString& lines);

/// Renames a file that this run would otherwise replace, unless a run wrote it and nobody has edited it since. Throws a
/// FileError if a folder is in the way.
void renameExisting(GenerationRun& run, const ProjectPart& part, const QString& fullPath);

/// The text as it's written to a file, with a line break at the end.
QByteArray bytesOf(const QString& text);
/// The SHA-256 hash of a file with this text, in hexadecimal.
QByteArray hashOf(const QString& text);

/// The text that an earlier run wrote. Empty if somebody has edited the file since then. Scripts are an exception,
/// because a request for a change is about the script as it is now.
QString earlierText(const GenerationRun& run, const ProjectPart& part, const PlannedFile& file);
/// The name of the file that `earlierText` reads.
QString earlierName(const GenerationRun& run, const PlannedFile& file);

/// Writes the part's planned files one after another. A file that the model can't provide counts as failed.
Task<> writePlannedFiles(std::shared_ptr<GenerationRun> run, std::shared_ptr<ProjectPart> part);
/// Once all planned files are there, removes sources from earlier runs that are no longer in the plan. If the part has
/// its own folder, other leftover files are removed, too. A source that somebody has edited is renamed instead.
void removeDroppedSources(GenerationRun& run, const ProjectPart& part);
/// Writes the README of the whole project, once the files of the first part are there.
Task<> writeReadme(std::shared_ptr<GenerationRun> run);
