#pragma once

#include "ai/AIServiceError.h"

/// Text wasn't sent because it contains secrets. The user already knows: they declined, or were told that their
/// organization doesn't allow it. So callers end the request without a message.
class SecretScanningError : public AIServiceError
{
public:
    SecretScanningError() : AIServiceError(Kind::cancelled, qtTrId("secrets.notSent")) {}
};
