#pragma once

#include "ai/AIServiceError.h"

/// Text wasn't sent because it contains secrets. The user already knows: they declined, or were told that their
/// organization doesn't allow it. So callers end the request without a message. Only the project generator shows it,
/// because it can't ask.
class SecretScanningError : public AIServiceError
{
public:
    explicit SecretScanningError(const QString& list = {})
        : AIServiceError(Kind::cancelled, qtTrId("secrets.notSent") + list)
    {
    }
};
