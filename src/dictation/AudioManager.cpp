#include "dictation/AudioManager.h"

#include "base/Log.h"
#include "config/Settings.h"
#include "dictation/overlay/RecordingOverlayController.h"
#include "dictation/PasteManager.h"
#include "dictation/typed/TextInputController.h"
#include "platform/Desktop.h"
#include "platform/VoiceRecording.h"
#include "platform/Workspace.h"
#include "ui/windows/FloatingPanel.h"
#include "ui/windows/Popover.h"

#include <QScopeGuard>

using namespace Qt::StringLiterals;

namespace {
QString whyUnknown(const QString& language)
{
    const SpeechRecognizer& recognizer = SpeechRecognizer::shared();
    if (!recognizer.knows(u"en-US"_s))
        return qtTrId("audio.error.recognizerUnavailable");
    const QString command = recognizer.commandToLearn(language);
    return command.isEmpty() ? qtTrId("audio.error.languageUnknown")
                             : qtTrId("audio.error.languageNotFetched").arg(command);
}
} // namespace

AudioManager::AudioManager()
{
    for (QTimer* timer : {&m_undecided, &m_refused}) {
        timer->setSingleShot(true);
        timer->setInterval(300ms);
    }
    connect(&m_refused, &QTimer::timeout, &RecordingOverlayController::shared(),
            &RecordingOverlayController::showRefusal);
    KeyWatcher& watcher = KeyWatcher::shared();
    const auto setHoldKey = [&watcher] {
        const QString key = Settings::shared().holdKey();
        if (watcher.isAvailable() && !watcher.setHoldKey(key))
            logLine(u"This keyboard has no key \"%1\" to hold for a dictation"_s.arg(key));
    };
    setHoldKey();
    Settings::shared().holdKey.whenChanged(this, setHoldKey);
    connect(&watcher, &KeyWatcher::changed, this, &AudioManager::followKeys);
    connect(&watcher, &KeyWatcher::otherPressed, this, [this] {
        m_refused.stop();
        follow(m_gestures.interrupt());
    });
    connect(&RecordingOverlayController::shared(), &RecordingOverlayController::cancelled, this,
            &AudioManager::cancelRecording);
    connect(&PasteManager::shared(), &PasteManager::reconsidered, this, [this](const Transcript& transcript) {
        cancelRecording();
        m_current.emplace();
        start(answerAgain(transcript, *m_current), "a dictation that is answered again");
    });
}

void AudioManager::followKeys(HeldKeys keys)
{
    if (!keys.hold) {
        m_refused.stop();
        RecordingOverlayController::shared().endRefusal();
        // Too short for a word. Some switch their keyboard layout with these keys.
        if (m_undecided.isActive())
            cancelRecording();
        Q_EMIT released();
        if (!m_problem.isEmpty())
            Q_EMIT failed(std::exchange(m_problem, {}));
    }
    follow(m_gestures.update(keys, m_current || TextInputController::shared().isProcessing()));
}

void AudioManager::follow(Gesture gesture)
{
    switch (gesture) {
    case Gesture::none:
        break;
    case Gesture::dictate:
        startRecording();
        break;
    case Gesture::refuse:
        m_refused.start();
        break;
    case Gesture::abandon:
        cancelRecording();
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
    m_undecided.start();
    const QString english = u"en-US"_s;
    const QString language = Settings::shared().useEnglishSpeechRecognition()
                                 ? english
                                 : Desktop::shared().preferredLanguages().value(0, english);
    if (!SpeechRecognizer::shared().knows(language)) {
        m_problem = whyUnknown(language);
    } else {
        m_current.emplace();
        start(dictate(language, *m_current), "a dictation");
    }
}

Task<> AudioManager::dictate(QString language, std::stop_source source)
{
    const std::stop_token stop = source.get_token();
    const auto atEnd = qScopeGuard([this, source] { end(source); });
    Task<bool> letGo = happened(this, &AudioManager::released, forever, stop);
    // The selection is copied while the user speaks, and not waited for much longer.
    std::stop_source speaking;
    const std::stop_callback cancelled(stop, [&speaking] { speaking.request_stop(); });
    Task<Transcript> origin = originOnceDecided(speaking.get_token());
    const QString text = co_await record(language, stop);
    speaking.request_stop();
    // A microphone that fails ends the recording before the user does.
    if (text.isEmpty() || !co_await letGo)
        co_return;
    Transcript transcript = co_await origin;
    transcript.text = text;
    if (stop.stop_requested())
        co_return PasteManager::giveBack(text);
    co_await PasteManager::shared().processAndPasteText(std::move(transcript), stop);
}

Task<> AudioManager::answerAgain(Transcript transcript, std::stop_source source)
{
    const auto atEnd = qScopeGuard([this, source] { end(source); });
    RecordingOverlayController::shared().resumeProcessing();
    transcript.asked = {};
    co_await PasteManager::shared().processAndPasteText(std::move(transcript), source.get_token());
}

void AudioManager::end(const std::stop_source& dictation)
{
    if (m_current == dictation)
        m_current.reset();
}

Task<Transcript> AudioManager::originOnceDecided(std::stop_token stop)
{
    Transcript origin{.target = Workspace::shared().frontmostApplication()};
    if (!co_await happened(&m_undecided, &QTimer::timeout, forever, stop))
        co_return origin;
    // The chord ends the request before it, whose result would be pasted into the midst of this one.
    if (FloatingPanel::shown() || Popover::inFront()) {
        co_await FloatingPanel::cancelShown();
        origin = {.target = Workspace::shared().frontmostApplication()};
    }
    Q_EMIT PasteManager::shared().targetChosen(origin.target.value_or(Application()));
    origin.selection = co_await PasteManager::captureSelectedText(origin.target.value_or(Application()), {}, stop);
    co_return origin;
}

Task<QString> AudioManager::record(QString language, std::stop_token stop)
{
    RecordingOverlayController& overlay = RecordingOverlayController::shared();
    auto recording = std::make_unique<VoiceRecording>(language, SpeechRecognizer::End::whenTold);
    QString text;
    QString heard; ///< so far
    bool isShown = false;
    bool isReleased = false;
    // At once, so that nothing of this recording reaches the next.
    const std::stop_callback cancelled(stop, [&] {
        recording.reset();
        if (isReleased && !heard.isEmpty())
            PasteManager::giveBack(heard);
    });

    const auto showing = connect(&m_undecided, &QTimer::timeout, recording.get(), [&] {
        isShown = true;
        overlay.showOverlay();
        Q_EMIT recordingStarted();
    });
    const auto finish = [&] {
        isReleased = true;
        // The recogniser may still need a moment, above all for the first words after the start.
        overlay.showProcessing();
        recording->finish();
    };
    const auto fail = [&](const QString& message) {
        logLine(u"❌ Dictation failed: "_s + message);
        disconnect(showing);
        overlay.hideOverlay();
        if (isReleased)
            Q_EMIT failed(message);
        else
            m_problem = message;
    };
    const auto end = [&](const QString& all) {
        text = all;
        if (!all.isEmpty())
            return;
        // At once, since whoever let go too soon may hold the chord again already.
        overlay.hideOverlay();
        m_current.reset();
    };
    connect(this, &AudioManager::released, recording.get(), finish, Qt::SingleShotConnection);
    connect(recording.get(), &VoiceRecording::failed, this, fail);
    connect(recording.get(), &VoiceRecording::ended, this, end, Qt::SingleShotConnection);
    connect(recording.get(), &VoiceRecording::heard, this, [&](const QString& words) { heard = words; });
    connect(recording.get(), &VoiceRecording::heard, &overlay, &RecordingOverlayController::updateTranscription);
    connect(recording.get(), &VoiceRecording::levelChanged, &overlay, &RecordingOverlayController::setLevel);
    co_await happened(recording.get(), &VoiceRecording::ended, forever, stop);
    if (isShown)
        Q_EMIT recordingStopped();
    co_return text;
}

void AudioManager::cancelRecording()
{
    m_undecided.stop();
    m_problem.clear();
    if (!m_current)
        return;
    m_current->request_stop();
    m_current.reset();
    RecordingOverlayController::shared().hideOverlay();
}
