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

/// Pairs with another computer, using the code that it shows, and saves the pairing. If that fails, throws a
/// HostPairingError and keeps the earlier pairing.
namespace PairedHostPairing {

PairedHostPairingPayload parseQR(const QString& text);
Task<PairedHost> performPairing(PairedHostPairingPayload payload);

} // namespace PairedHostPairing
