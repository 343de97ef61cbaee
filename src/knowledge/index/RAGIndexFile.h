#pragma once

#include "knowledge/index/RAGIndex.h"

/// The index as a JSON file with sorted keys. It can grow to hundreds of megabytes, so it's streamed in both
/// directions. The functions block.
namespace RAGIndexFile {
/// Throws a FileError, or a RAGError if anything in the file is invalid.
RAGIndex read(const QString& path);

/// Replaces the file in one step, and makes it readable only for the user. Throws a FileError.
void write(const QString& path, const RAGIndex& index);
} // namespace RAGIndexFile
