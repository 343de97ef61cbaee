#pragma once

#include <QString>
#include <stop_token>

/// Returns the SHA-256 hash of the file's first `bytes` bytes, in hexadecimal. Returns an empty array if the file can't
/// be read or a stop is requested. Blocks.
QByteArray fileHash(const QString& path, qint64 bytes, std::stop_token stop = {});
