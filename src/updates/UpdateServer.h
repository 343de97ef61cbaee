#pragma once

#include "base/Task.h"
#include "updates/UpdateInfo.h"
#include "updates/UpdateSource.h"

struct SavedPackage
{
    QString path;
    bool isVerified = false; ///< false if the manifest has no signature, or the source has no key
};

/// Downloads only over HTTPS. Throws an UpdateError, an HttpError, or a FileError.
namespace UpdateServer {

Task<UpdateInfo> fetchManifest(UpdateSource source);

/// Saves the package in the Downloads folder. It appears there only once it's complete, and only if its signature isn't
/// wrong. `onProgress` gets values between 0 and 1, and isn't called if the server doesn't say how large the file is.
Task<SavedPackage> fetchPackage(UpdateSource source, UpdateInfo update, std::function<void(double)> onProgress,
                                std::stop_token stop);

} // namespace UpdateServer
