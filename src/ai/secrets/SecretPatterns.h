#pragma once

#include <QMap>
#include <QString>

/// The shapes of secrets: regular expressions of RE2 by the type of secret, which is what the user, the log and models
/// get to read.
using SecretPatterns = QMap<QString, QString>;

/// Between a name and its value. In JSON that stands inside a string, quotes are escaped.
inline const QString assignment = QStringLiteral(R"((?:\\?["'])?\s{0,4}(?:=>|[:=])\s{0,4})");

/// Begins a pattern in place of `\b`, which sees no boundary behind "TOKEN_", an escaped "\n" or "%20". What it matches
/// isn't part of the secret.
inline const QString wordStart = QStringLiteral(R"((^|[^A-Za-z0-9]|\\[nrt]|%[0-9A-F]{2}))");

/// The secrets of well-known services, and those that look alike everywhere.
SecretPatterns wellKnownSecrets();
