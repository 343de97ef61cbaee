#pragma once

#include <QString>

/// Something in a text that looks like a secret. The secret itself isn't kept.
struct DetectedSecret
{
    QString type;
    QByteArray hash; ///< tells it from others until Quorin quits
    QString masked;  ///< so much of it that the user knows which one is meant: "ghp_••••x7Qm"

    /// The secret may stand in its line of code: "password = 'x'".
    static DetectedSecret of(const QString& type, const QString& secret);

    bool operator==(const DetectedSecret&) const = default;
};
