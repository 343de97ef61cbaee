#pragma once

#include <QList>
#include <QString>

struct SecretPattern
{
    QString type;           ///< the user, the log, and models only see this
    QString expression;     ///< for RE2. Its first group is the secret
    bool isCertain = false; ///< what it matches is never a placeholder
};
using SecretPatterns = QList<SecretPattern>;

/// The word "password" in about twenty languages, as a regular expression for RE2 and Qt.
QString passwordName();

/// The keys of well-known services, and the passwords and keys that have their name beside them.
SecretPatterns wellKnownSecrets();

/// What only looks like a secret: the name of a variable, or a placeholder in an example.
QString placeholders();
