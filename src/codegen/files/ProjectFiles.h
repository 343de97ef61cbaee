#pragma once

#include "codegen/GenerationRun.h"

/// Renames a file that this run would otherwise replace, unless a run has written what it holds. A folder in the way is
/// a FileError.
void keepWhatStandsThere(GenerationRun& run, const ProjectPart& part, const QString& fullPath);

/// A text as it is written: a file ends with a line break.
QByteArray bytesOf(const QString& text);

/// The text that an earlier run wrote there; empty when somebody has changed it since. A script is shown all the same:
/// whoever orders a change means the one that is there.
QString earlierText(const GenerationRun& run, const ProjectPart& part, const PlannedFile& file);
/// What that file is called.
QString earlierName(const GenerationRun& run, const PlannedFile& file);

/// Writes the part's planned files one after the other. One that the model can't give counts as failed.
Task<> writePlannedFiles(std::shared_ptr<GenerationRun> run, std::shared_ptr<ProjectPart> part);
/// Removes the sources that an earlier run wrote for the part and this plan lacks, once all planned files are there; in
/// a folder of its own also its other files. A source that somebody has edited is kept like a file that stands in the
/// way.
void removeDroppedSources(GenerationRun& run, const ProjectPart& part);
/// Writes the README of the whole project, after the files of its first part.
Task<> writeReadme(std::shared_ptr<GenerationRun> run);
