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

/// Turns another machine's code into a stored pairing. A failure is a HostPairingError, and leaves the earlier pairing.
namespace PairedHostPairing {

PairedHostPairingPayload parseQR(const QString& text);
Task<PairedHost> performPairing(PairedHostPairingPayload payload);

} // namespace PairedHostPairing
