/*
 * Holds the service given to `advertise` until `withdraw` empties it, so a test can inspect it.
 */
#pragma once

#include "platform/ServiceAdvertiser.h"

#include <optional>

struct ScriptedAdvertiser : ServiceAdvertiser
{
    std::optional<NetworkService> advertised;

    void advertise(NetworkService service) override { advertised = service; }
    void withdraw() override { advertised.reset(); }
};
