#pragma once

#include <memory>
#include <QLibrary>

/// The C interface of sherpa-onnx, which is loaded at run time and never unloaded. There's no header for it: the
/// structs match the version in scripts/speech/files.txt. The gaps are fields that Quorin leaves at zero.
class SherpaLibrary
{
public:
    struct RecognizerConfig
    {
        int sampleRate;
        int features = 80;
        const char *encoder, *decoder, *joiner, *gap1[9], *tokens;
        int threads = 1, debug;
        const char *provider, *type, *gap2[7], *moonshineEncoder, *gap3[2], *moonshineDecoder, *rest[128];
    };

    struct DetectorConfig
    {
        const char* model;
        float threshold = 0.5f;
        /// In seconds. `SpeechPieces` measures pauses itself, but zero would mean half a second.
        float shortestSilence = 0.001f, shortestSpeech = 0.1f;
        int windowSize;
        float maxSpeechLength = 600; ///< in seconds
        alignas(8) int sampleRate;
        int threads = 1;
        void* rest[32];
    };

    explicit SherpaLibrary(const QString& folder) : m_library(folder + QStringLiteral("/libsherpa-onnx-c-api.so")) {}

    bool load() { return m_library.load(); }
    QString error() const { return m_library.errorString(); }

    /// The types of the arguments have to be exactly those of the function.
    template <typename Result = void, typename... Arguments> Result call(const char* function, Arguments... arguments)
    {
        return reinterpret_cast<Result (*)(Arguments...)>(find(function))(arguments...);
    }

    /// Calls the function `createFunction`, and when the result is released, the function `destroyFunction`. Null if
    /// the object can't be created.
    template <typename... Arguments>
    std::shared_ptr<void> create(const char* createFunction, const char* destroyFunction, Arguments... arguments)
    {
        void* const object = call<void*>(createFunction, arguments...);
        if (!object)
            return nullptr;
        return {object, reinterpret_cast<void (*)(void*)>(find(destroyFunction))};
    }

private:
    QFunctionPointer find(const char* function)
    {
        return m_library.resolve(QByteArray("SherpaOnnx").append(function).constData());
    }

    QLibrary m_library;
};
