#include "remote/PairedHostJWT.h"

#include "ai/AIServiceError.h"
#include "base/Ed25519.h"
#include "companion/devices/BearerToken.h"
#include "remote/PairedHostStore.h"

Task<QByteArray> PairedHostJWT::sign(int ttlSeconds)
{
    using enum AIServiceError::Kind;
    PairedHostStore& store = PairedHostStore::shared();
    const Secret stored = co_await store.privateKeyBase64();
    if (stored.status == Secret::Status::unavailable)
        throw AIServiceError(locked, qtTrId("remote.keyringLocked"));
    const auto key = QByteArray::fromBase64Encoding(stored.value.toUtf8(), QByteArray::AbortOnBase64DecodingErrors);
    if (!store.current() || stored.status == Secret::Status::notFound || !key)
        throw AIServiceError(refused, qtTrId("remote.token.notPaired"));
    if (key.decoded.size() != Ed25519::keySize)
        throw AIServiceError(refused, qtTrId("remote.token.malformedKey"));
    co_return BearerToken::sign(store.current()->deviceId, key.decoded, QDateTime::currentSecsSinceEpoch(), ttlSeconds);
}
