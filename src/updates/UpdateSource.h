#pragma once

#include <optional>
#include <QString>

/// Who publishes new versions.
struct UpdateSource
{
    QString site;         ///< the address of the folder that holds version.json
    QByteArray publicKey; ///< raw Ed25519; without one no package is opened
    /// For a server whose certificate no authority has signed, as in HttpRequest.
    std::optional<QByteArray> certificateHash = {};

    /// From the CMake options QUORIN_SITE and QUORIN_UPDATE_KEY.
    static UpdateSource ofThisBuild();

    /// False for the default site, which belongs to nobody.
    bool exists() const;
    QString versionURL() const;
};
