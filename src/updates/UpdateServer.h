#pragma once

#include "base/Task.h"
#include "updates/UpdateInfo.h"
#include "updates/UpdateSource.h"

struct SavedPackage
{
    QString path;
    bool isVerified = false; ///< false when the manifest has no signature, or the source no key
};

/// Fetches over HTTPS alone. A failure is an UpdateError, an HttpError or a FileError.
namespace UpdateServer {

Task<UpdateInfo> fetchManifest(UpdateSource source);

/// Saves the package in the Downloads folder, where it appears only when it is complete and its signature isn't wrong.
/// The progress, from 0 to 1, is told only when the server names the size.
Task<SavedPackage> fetchPackage(UpdateSource source, UpdateInfo update, std::function<void(double)> onProgress,
                                std::stop_token stop);

} // namespace UpdateServer
