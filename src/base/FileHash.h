#pragma once

#include <QString>
#include <stop_token>

/// Returns the SHA-256 of the file's first bytes in hexadecimal. Empty if the file can't be read, or after a stop.
/// Blocks.
QByteArray fileHash(const QString& path, qint64 bytes, std::stop_token stop = {});
