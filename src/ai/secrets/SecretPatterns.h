#pragma once

#include <QMap>
#include <QString>

/// RE2 regular expressions by type of secret. The user, the log, and models only see the type.
using SecretPatterns = QMap<QString, QString>;

/// Matches what's between a name and its value. The backslash is for JSON within a string, where quotes are escaped.
inline const QString assignment = QStringLiteral(R"((?:\\?["'])?\s{0,4}(?:=>|[:=])\s{0,4})");

/// Use this at the beginning of a pattern instead of `\b`, which doesn't see a boundary after "TOKEN_", an escaped
/// "\n", or "%20". What it matches isn't part of the secret.
inline const QString wordStart = QStringLiteral(R"((^|[^A-Za-z0-9]|\\[nrt]|%[0-9A-F]{2}))");

/// Patterns for the secrets of well-known services, and for kinds of secrets that look the same everywhere.
SecretPatterns wellKnownSecrets();
