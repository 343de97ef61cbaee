#pragma once

#include "ai/AIServiceError.h"

/// A text wasn't sent because of the secrets in it. The user knows: they declined, or read that their organisation
/// doesn't allow it. So callers end the request without a word.
class SecretScanningError : public AIServiceError
{
public:
    SecretScanningError() : AIServiceError(Kind::cancelled, qtTrId("secrets.notSent")) {}
};
