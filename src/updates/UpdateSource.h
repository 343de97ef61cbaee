#pragma once

#include <optional>
#include <QString>

/// The publisher of new versions.
struct UpdateSource
{
    QString site;         ///< the address of the folder with version.json
    QByteArray publicKey; ///< raw Ed25519; without a key, no package is opened
    /// For a server whose certificate isn't signed by an authority. See `HttpRequest::certificateHash`.
    std::optional<QByteArray> certificateHash = {};

    /// Uses the CMake options QUORIN_SITE and QUORIN_UPDATE_KEY.
    static UpdateSource forThisBuild();

    /// False for the default site, which doesn't exist.
    bool exists() const;
    QString versionURL() const;
};
