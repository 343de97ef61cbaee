#pragma once

#include "base/Error.h"
#include "base/Task.h"
#include "companion/pairing/PairedHostPairingPayload.h"
#include "remote/PairedHost.h"

class HostPairingError : public Error
{
public:
    using Error::Error;
};

/// Pairs with another computer by its code, and saves the pairing. If that fails, it throws a HostPairingError, and the
/// earlier pairing stays.
namespace PairedHostPairing {

PairedHostPairingPayload parseQR(const QString& text);
Task<PairedHost> performPairing(PairedHostPairingPayload payload);

} // namespace PairedHostPairing
