/*
 * Compares `StoreCrypto` with direct OpenSSL calls on the same amount of data. Each iteration
 * seals and then opens all records, first with `RawCipher` and then with `StoreCrypto`, and only
 * the latter becomes the benchmark's time. Opening needs the boxes that sealing has just filled,
 * so the order within each pair is fixed.
 */
#include "storage/StoreCrypto.h"
#include "support/Await.h"
#include "support/ScriptedSecretStore.h"
#include "Timing.h"

#include <benchmark/benchmark.h>
#include <openssl/evp.h>

namespace {
constexpr int recordCount = 10'000;
constexpr int recordSize = 1024;
// This is OpenSSL's default nonce length for GCM, so no call has to set it.
constexpr int nonceSize = 12;
constexpr int tagSize = 16;

/// Only OpenSSL's own work: one context, no allocations, and no copies.
class RawCipher
{
public:
    // Sets the cipher and key once. `run` passes null for both, which keeps them, so the key isn't
    // expanded again for each record.
    RawCipher() { EVP_CipherInit_ex(m_context, EVP_aes_256_gcm(), nullptr, m_key, nullptr, 1); }
    ~RawCipher() { EVP_CIPHER_CTX_free(m_context); }

    // `from` and `to` must each have room for a whole record. The tag is an output when sealing
    // and an input when opening.
    void run(const uchar* from, uchar* to, uchar* tag, bool seals)
    {
        int length = 0;
        EVP_CipherInit_ex(m_context, nullptr, nullptr, nullptr, m_nonce, seals);
        EVP_CipherUpdate(m_context, to, &length, from, recordSize);
        // When opening, OpenSSL needs the expected tag before the final call, which fails if it
        // doesn't match. When sealing, the tag exists only after that call.
        if (!seals)
            EVP_CIPHER_CTX_ctrl(m_context, EVP_CTRL_AEAD_SET_TAG, tagSize, tag);
        if (!EVP_CipherFinal_ex(m_context, to + length, &length))
            std::abort();
        if (seals)
            EVP_CIPHER_CTX_ctrl(m_context, EVP_CTRL_AEAD_GET_TAG, tagSize, tag);
    }

private:
    EVP_CIPHER_CTX* m_context = EVP_CIPHER_CTX_new();
    uchar m_key[32] = {1};
    uchar m_nonce[nonceSize] = {2};
};

// Puts the whole loop inside one measurement, so reading the clock isn't repeated for each short
// operation.
double secondsForAll(auto work)
{
    return seconds([&] {
        for (int i = 0; i < recordCount; ++i)
            work(i);
    });
}

/// Encrypts and decrypts 10,000 records of 1 KB. "raw" is the time divided by that of OpenSSL alone.
void sealAndOpen(benchmark::State& state)
{
    ScriptedSecretStore secrets;
    KeychainManager keychain(secrets);
    StoreCrypto crypto(QStringLiteral("BenchKey"), {}, {}, keychain);
    // Encryption needs the key, and loading it here keeps that out of the timings.
    await(crypto.loadEncryptionKey(false));

    const QByteArray record(recordSize, 'x');
    QList<QByteArray> boxes(recordCount);
    RawCipher raw;
    // One buffer holds all boxes, each a record followed by its tag. Box 2 starts at 2 * 1,040 =
    // 2,080, and its tag at 3,104.
    std::vector<uchar> rawBoxes(recordCount * (recordSize + tagSize));
    std::vector<uchar> opened(recordSize);

    double own = 0;
    double rawOwn = 0;
    for (auto _ : state) {
        const auto* const plain = reinterpret_cast<const uchar*>(record.constData());
        const auto rawBox = [&](int i) { return rawBoxes.data() + i * (recordSize + tagSize); };
        rawOwn += secondsForAll([&](int i) { raw.run(plain, rawBox(i), rawBox(i) + recordSize, true); });
        rawOwn += secondsForAll([&](int i) { raw.run(rawBox(i), opened.data(), rawBox(i) + recordSize, false); });

        double time = secondsForAll([&](int i) { boxes[i] = *crypto.encrypt(record); });
        time += secondsForAll([&](int i) { benchmark::DoNotOptimize(crypto.decrypt(boxes[i])); });
        state.SetIterationTime(time);
        own += time;
    }
    // Divides the sums over all iterations, so 1.5 means that `StoreCrypto` took half as long
    // again.
    state.counters["raw"] = own / rawOwn;
}
} // namespace

BENCHMARK(sealAndOpen)->UseManualTime()->Unit(benchmark::kMillisecond);
