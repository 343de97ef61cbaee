#pragma once

#include <QMap>
#include <QString>

/// The shapes of secrets: regular expressions of RE2 by the type of secret, which is what the user, the log and models
/// get to read.
using SecretPatterns = QMap<QString, QString>;

/// The secrets of well-known services, and those that look alike everywhere.
SecretPatterns wellKnownSecrets();
