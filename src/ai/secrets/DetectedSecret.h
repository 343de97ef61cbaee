#pragma once

#include <QString>

/// Something that looks like a secret. Doesn't contain the secret itself.
struct DetectedSecret
{
    QString type;
    QByteArray hash; ///< identifies the secret until Quorin quits
    QString masked;  ///< enough of it for the user to recognize: "ghp_••••x7Qm"

    static DetectedSecret of(const QString& type, const QString& secret);

    bool operator==(const DetectedSecret&) const = default;
};
