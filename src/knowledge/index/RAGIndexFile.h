#pragma once

#include "knowledge/index/RAGIndex.h"

/// The index as one JSON file with sorted keys. It grows to hundreds of megabytes, so both directions stream. They
/// block.
namespace RAGIndexFile {
/// Throws a FileError, or a RAGError when anything in the file isn't as it has to be.
RAGIndex read(const QString& path);

/// Replaces the file in one step, readable by the user alone; throws a FileError.
void write(const QString& path, const RAGIndex& index);
} // namespace RAGIndexFile
