#pragma once

#include <optional>
#include <QString>

/// The publisher of new versions.
struct UpdateSource
{
    QString site;         ///< the address of the folder with version.json
    QByteArray publicKey; ///< raw Ed25519; without a key, no package is opened
    /// Only needed for a server whose certificate isn't signed by an authority. See `HttpRequest::certificateHash`.
    std::optional<QByteArray> certificateHash = {};

    /// Uses the CMake options QUORIN_SITE and QUORIN_UPDATE_KEY.
    static UpdateSource forThisBuild();

    /// Whether the site may exist. The default one, which is only a placeholder, doesn't.
    bool exists() const;
    QString versionURL() const;
};
