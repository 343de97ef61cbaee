/*
 * Loads the engine, creates its recognizer and voice detector, and lends them to a `PieceDecoder`
 * as two functions: one says whether a window has speech, the other turns a piece into text.
 * `load` has to succeed before `newDecoder` can be called. Both functions hold a pointer to the
 * model, so it outlives its decoders. Nothing here locks, because the calls come from the
 * sessions' single worker thread.
 */
#include "platform/linux/speech/SherpaModel.h"

#include "base/Log.h"
#include "platform/linux/speech/PieceDecoder.h"
#include "platform/Microphone.h"

using namespace Qt::StringLiterals;

// `files` is a copy because `verify` removes folders with damaged files from it. The constructor
// and `path` then use the first folder that's left, so verify before creating the model.
std::shared_ptr<SherpaModel> SherpaModel::load(Files files)
{
    // The engine ends the process if a file isn't what it expects.
    if (!files.engine.verify() || !files.model.verify())
        return nullptr;
    const std::shared_ptr<SherpaModel> model(new SherpaModel(files));
    if (!model->m_library.load()) {
        logLine(u"The speech engine can't be loaded: %1"_s.arg(model->m_library.error()));
        return nullptr;
    }
    // The detector comes first, so that a damaged one is noticed before the recognizer is created.
    // Its result isn't kept here, which leaves `m_detector` as the sole owner, and the first
    // recording can reuse it.
    if (!model->takeDetector() || !model->loadRecognizer(files.model)) {
        logLine(u"The %1 speech model can't be loaded"_s.arg(files.model.name));
        return nullptr;
    }
    logLine(u"Listening with sherpa-onnx and the %1 model"_s.arg(files.model.name));
    return model;
}

bool SherpaModel::loadRecognizer(const SpeechFiles& model)
{
    // `config` stores bare pointers into these arrays, so they need names and have to live until
    // the recognizer has been created.
    const QByteArray encoder = model.path("encoder.onnx");
    const QByteArray decoder = model.path("decoder.onnx");
    const QByteArray joiner = model.path("joiner.onnx");
    const QByteArray tokens = model.path("tokens.txt");
    const QByteArray type = model.type.toLatin1();
    SherpaLibrary::RecognizerConfig config{.sampleRate = Microphone::sampleRate, .tokens = tokens.constData()};
    if (type == "moonshine") {
        config.moonshineEncoder = encoder.constData();
        config.moonshineDecoder = decoder.constData();
    } else {
        config.encoder = encoder.constData();
        config.decoder = decoder.constData();
        config.joiner = joiner.constData();
        config.type = type.constData();
    }
    m_recognizer = m_library.create("CreateOfflineRecognizer", "DestroyOfflineRecognizer", &config);
    return m_recognizer != nullptr;
}

std::shared_ptr<void> SherpaModel::takeDetector()
{
    // A count of 1 means that no decoder holds the detector anymore. While one does, the count is
    // at least 2, and a new detector takes its place in `m_detector`; the old one is released with
    // its decoder. The reset keeps the last recording from affecting the next.
    if (m_detector.use_count() == 1) {
        m_library.call("VoiceActivityDetectorReset", m_detector.get());
        return m_detector;
    }
    // Either there's no detector yet, or another recording is still using it.
    if (!m_detectorFiles.verify())
        return nullptr;
    const QByteArray file = m_detectorFiles.path("detector.onnx");
    const SherpaLibrary::DetectorConfig config{
        .model = file.constData(), .windowSize = PieceDecoder::windowSize, .sampleRate = Microphone::sampleRate};
    // This has to be a `float`, because `create` derives the C function's signature from its
    // arguments. A plain `60` would be passed as an `int`.
    constexpr float secondsOfBuffer = 60;
    m_detector =
        m_library.create("CreateVoiceActivityDetector", "DestroyVoiceActivityDetector", &config, secondsOfBuffer);
    return m_detector;
}

std::shared_ptr<SpeechDecoder> SherpaModel::newDecoder()
{
    const std::shared_ptr<void> detector = takeDetector();
    if (!detector)
        return nullptr;
    const std::shared_ptr<SherpaModel> model = shared_from_this();
    return std::make_shared<PieceDecoder>(
        [model, detector](std::span<const float> window) { return model->isVoice(detector.get(), window); },
        [model](std::span<const float> piece) { return model->transcribe(piece); });
}

bool SherpaModel::isVoice(void* detector, std::span<const float> window)
{
    m_library.call("VoiceActivityDetectorAcceptWaveform", detector, window.data(), int(window.size()));
    const bool isDetected = m_library.call<int>("VoiceActivityDetectorDetected", detector);
    // The detector also collects pieces, which aren't used here.
    m_library.call("VoiceActivityDetectorClear", detector);
    return isDetected;
}

QString SherpaModel::transcribe(std::span<const float> piece)
{
    const auto stream = m_library.create("CreateOfflineStream", "DestroyOfflineStream", m_recognizer.get());
    m_library.call("AcceptWaveformOffline", stream.get(), Microphone::sampleRate, piece.data(), int(piece.size()));
    m_library.call("DecodeOfflineStream", m_recognizer.get(), stream.get());
    // `fromUtf8` copies the text before the result and then the stream are released at the end of
    // this function.
    const auto result = m_library.create("GetOfflineStreamResult", "DestroyOfflineRecognizerResult", stream.get());
    // The text is the first field of the result.
    return result ? QString::fromUtf8(*static_cast<const char* const*>(result.get())) : QString();
}
