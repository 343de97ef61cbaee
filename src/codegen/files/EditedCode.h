#pragma once

#include <QString>

/// Whether a file that somebody has edited can stay, because its template is the same as before, except for comments.
/// The template's earlier text is gone, so it's reconstructed from both files. The earlier hash (SHA-256) shows whether
/// that worked.
bool hasOnlyNewComments(const QString& edited, const QString& generated, const QByteArray& earlierHash);
