#pragma once

#include <QString>

/// Whether a file that somebody has edited can stay, because a new version of its template has the same code as before
/// and only other comments. The template's earlier text is gone, so it's put together from both files. Its SHA-256 hash
/// tells whether that worked.
bool hasOnlyNewComments(const QString& edited, const QString& generated, const QByteArray& earlierHash);
