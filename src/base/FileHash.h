#pragma once

#include <QString>
#include <stop_token>

/// The SHA-256 of a file's first bytes, in hexadecimal digits. Empty when it can't be read, and after a stop. Blocks.
QByteArray fileHash(const QString& path, qint64 bytes, std::stop_token stop = {});
