#include "dictation/AudioManager.h"

#include "base/Log.h"
#include "config/Settings.h"
#include "dictation/overlay/RecordingOverlayController.h"
#include "dictation/PasteManager.h"
#include "platform/Desktop.h"
#include "platform/VoiceRecording.h"
#include "platform/Workspace.h"

#include <QScopeGuard>

using namespace Qt::StringLiterals;

AudioManager::AudioManager()
{
    KeyWatcher& watcher = KeyWatcher::shared();
    const QString holdKey = Settings::shared().holdKey();
    if (watcher.isAvailable() && !watcher.setHoldKey(holdKey))
        logLine(u"[Quorin] This keyboard has no key \"%1\" to hold for a dictation"_s.arg(holdKey));
    connect(&watcher, &KeyWatcher::changed, this, &AudioManager::followKeys);
    connect(&RecordingOverlayController::shared(), &RecordingOverlayController::cancelled, this,
            &AudioManager::cancelRecording);
}

void AudioManager::followKeys(HeldKeys keys)
{
    if (!keys.hold)
        Q_EMIT released();
    switch (m_gestures.update(keys, m_current.has_value())) {
    case Gesture::none:
        break;
    case Gesture::dictate:
        startRecording();
        break;
    case Gesture::typeCommand:
        Q_EMIT commandWindowRequested();
        break;
    case Gesture::rewrite:
        if (Settings::shared().rewriteEnabled())
            Q_EMIT rewriteRequested();
        break;
    }
}

void AudioManager::startRecording()
{
    const QString english = u"en-US"_s;
    const QString language = Settings::shared().useEnglishSpeechRecognition()
                                 ? english
                                 : Desktop::shared().preferredLanguages().value(0, english);
    if (!SpeechRecognizer::shared().knows(language)) {
        const bool knowsEnglish = SpeechRecognizer::shared().knows(english);
        Q_EMIT failed(knowsEnglish ? qtTrId("audio.error.languageUnknown")
                                   : qtTrId("audio.error.recognizerUnavailable"));
    } else {
        m_current.emplace();
        start(dictate(language, *m_current), "a dictation");
    }
}

Task<> AudioManager::dictate(QString language, std::stop_source source)
{
    const std::stop_token stop = source.get_token();
    const auto end = qScopeGuard([this, source] {
        if (m_current == source)
            m_current.reset();
    });
    Transcript transcript{.target = Workspace::shared().frontmostApplication()};
    // The microphone hears the first words while the selection is being copied.
    Task<QString> selection = PasteManager::captureSelectedText(transcript.target.value_or(Application()), stop);
    transcript.text = co_await record(language, stop);
    if (transcript.text.isEmpty() || stop.stop_requested())
        co_return;
    transcript.selection = co_await selection;
    co_await PasteManager::shared().processAndPasteText(std::move(transcript), stop);
}

Task<QString> AudioManager::record(QString language, std::stop_token stop)
{
    RecordingOverlayController& overlay = RecordingOverlayController::shared();
    overlay.showOverlay();
    Q_EMIT recordingStarted();

    QString text;
    {
        VoiceRecording recording(language, SpeechRecognizer::End::whenTold);
        const auto finish = [&] {
            // The recogniser may still need a moment, above all for the first words after the start.
            overlay.showProcessing();
            recording.finish();
        };
        const auto end = [&](const QString& all) {
            text = all;
            Q_EMIT recordingStopped();
            if (!all.isEmpty())
                return;
            // At once, since whoever let go too soon may hold the chord again already.
            overlay.hideOverlay();
            m_current.reset();
        };
        connect(this, &AudioManager::released, &recording, finish, Qt::SingleShotConnection);
        connect(&recording, &VoiceRecording::ended, &recording, end, Qt::SingleShotConnection);
        connect(&recording, &VoiceRecording::heard, &overlay, &RecordingOverlayController::updateTranscription);
        connect(&recording, &VoiceRecording::levelChanged, &overlay, &RecordingOverlayController::setLevel);
        connect(&recording, &VoiceRecording::failed, &recording, [&](const QString& message) {
            overlay.hideOverlay();
            Q_EMIT failed(message);
        });
        co_await happened(&recording, &VoiceRecording::ended, 24h, stop);
    }
    if (stop.stop_requested())
        Q_EMIT recordingStopped();
    co_return text;
}

void AudioManager::cancelRecording()
{
    if (!m_current)
        return;
    m_current->request_stop();
    m_current.reset();
    RecordingOverlayController::shared().hideOverlay();
}
