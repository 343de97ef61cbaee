#pragma once

#include "platform/linux/speech/SherpaLibrary.h"
#include "platform/linux/speech/SpeechDecoder.h"
#include "platform/linux/speech/SpeechFiles.h"

/// A speech model and the voice detector, loaded into the engine.
class SherpaModel : public std::enable_shared_from_this<SherpaModel>
{
public:
    struct Files
    {
        SpeechFiles engine;
        SpeechFiles detector;
        SpeechFiles model;
    };

    /// Slow. Null if a file is damaged or the engine doesn't work on this computer; the log says why.
    static std::shared_ptr<SherpaModel> load(Files files);

    /// Creates a decoder for one recording. Null if there's no voice detector for it.
    std::shared_ptr<SpeechDecoder> newDecoder();

private:
    explicit SherpaModel(const Files& files) : m_library(files.engine.folders.first()), m_detectorFiles(files.detector)
    {
    }

    bool loadRecognizer(const SpeechFiles& model);
    std::shared_ptr<void> takeDetector();
    bool isVoice(void* detector, std::span<const float> window);
    QString transcribe(std::span<const float> piece);

    SherpaLibrary m_library;
    SpeechFiles m_detectorFiles;
    std::shared_ptr<void> m_recognizer;
    /// The voice detector of the last recording, which the next one reuses.
    std::shared_ptr<void> m_detector;
};
