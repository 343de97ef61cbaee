#include "dictation/Dictation.h"

#include "base/Log.h"
#include "config/Settings.h"
#include "dictation/overlay/RecordingOverlayController.h"
#include "dictation/PasteManager.h"
#include "dictation/SelectedText.h"
#include "dictation/TextPlace.h"
#include "platform/Desktop.h"
#include "platform/KeyWatcher.h"
#include "platform/Pasteboard.h"
#include "platform/Workspace.h"
#include "ui/windows/FloatingPanel.h"
#include "ui/windows/Popover.h"
#include "ui/windows/QuestionWindow.h"

using namespace Qt::StringLiterals;

namespace {
QString explainUnknownLanguage(const QString& language)
{
    const SpeechRecognizer& recognizer = SpeechRecognizer::shared();
    const QString english = u"en-US"_s;
    if (!recognizer.knows(english))
        return qtTrId("audio.error.recognizerUnavailable").arg(recognizer.languageInstallCommand(english));
    const QString command = recognizer.languageInstallCommand(language);
    return command.isEmpty() ? qtTrId("audio.error.languageUnknown")
                             : qtTrId("audio.error.languageNotFetched").arg(command);
}

/// Whether the target is one of Quorin's windows that won't be there when the text arrives: a popover, or a window that
/// was just closed but still counts as active.
bool isClosing(const std::optional<Application>& target)
{
    const QWidget* const own = target ? QWidget::find(target->window) : nullptr;
    return own && (!own->isVisible() || qobject_cast<const Popover*>(own));
}
} // namespace

QString Dictation::spokenLanguage()
{
    const QString english = u"en-US"_s;
    return Settings::shared().useEnglishSpeechRecognition() ? english
                                                            : Desktop::shared().preferredLanguages().value(0, english);
}

Task<> Dictation::listen()
{
    const std::stop_token stop = m_stop.get_token();
    Task<OneAtATime::Turn> place = PasteManager::shared().takePlace();
    startRecording();
    Transcript transcript = Transcript::forTarget(Attention::userWindow());
    const std::optional<Application> interrupted = Attention::interruptedWindow();
    co_await sleepFor(minHoldTime, stop);
    if (stop.stop_requested())
        co_return;

    if (m_state == State::undecided) // on a busy computer, the chord may already have been released
        beginSpeaking();
    RecordingOverlayController& overlay = RecordingOverlayController::shared();
    if (!m_recordingProblem.isEmpty()) {
        if (co_await m_ended.future())
            reportFailure();
        co_return;
    }
    // Go back to where the text belongs: to the window of the last sentence, or behind Quorin's open panel, popover, or
    // question. But wait until the keys are released, because KWin only reports that to the window in which they were
    // pressed.
    if (interrupted) {
        transcript = Transcript::forTarget(interrupted);
        co_await transcript.attention.waitForPause(stop);
        co_await Workspace::shared().activate(*transcript.target);
    } else if (FloatingPanel::shown() || isClosing(transcript.target) || applicationBehindQuestion()) {
        co_await transcript.attention.waitForPause(stop);
        co_await FloatingPanel::cancelOpenPanel();
        transcript = Transcript::forTarget();
        if (isClosing(transcript.target))
            transcript = Transcript::forTarget(std::nullopt); // use whichever window is active when the text arrives
    }
    if (stop.stop_requested())
        co_return;
    m_target = transcript.target;
    const Application target = transcript.target.value_or(Application());
    Q_EMIT PasteManager::shared().targetChosen(target);
    // The selected text is copied while the user speaks. After that, Quorin doesn't wait much longer for it, unless it
    // had to go back to the application first.
    std::stop_source speaking;
    Task<Selection> selection = captureSelectedText(target, {}, isSpeaking() ? speaking.get_token() : stop);

    co_await m_ended.future();
    speaking.request_stop();
    if (stop.stop_requested())
        co_return;
    reportFailure();
    if (m_text.isEmpty()) {
        if (m_recordingProblem.isEmpty() && !m_mayBeShortcut && !m_chosenTarget) // a click with Ctrl and Shift
            overlay.showOutcome(RecordingOverlayController::Stage::nothingHeard, qtTrId("recording.speakAgain"));
        co_return;
    }
    transcript.text = m_text;
    const bool hasChosenWindow = m_chosenTarget && !isClosing(m_chosenTarget);
    const bool switchesWindow = hasChosenWindow && m_chosenTarget->window != target.window;
    if (hasChosenWindow) // even if it's only a different tab in the same window
        transcript.page = Workspace::shared().windowTitle(*m_chosenTarget);
    if (switchesWindow) {
        transcript.target = m_chosenTarget;
        transcript.attention = {};
        Q_EMIT PasteManager::shared().targetChosen(*m_chosenTarget);
    }
    transcript.attention.setRequestTime(m_releaseTime);
    if (m_mayBeShortcut)
        co_return PasteManager::shared().offerAsText(transcript);
    const Selection chosen = hasChosenWindow ? co_await captureSelectedText(*m_chosenTarget, {}, stop) : Selection();
    transcript.selection = switchesWindow ? chosen : co_await selection;
    // The chord includes Shift, so a click may have selected text, which isn't part of the request. On Wayland, the
    // selection is only read after that.
    const Application clicked = transcript.target.value_or(Application());
    if ((m_isClicked || switchesWindow) && Pasteboard::shared().lastTouched(clicked, false) > transcript.since)
        transcript.selection = {};
    if (hasChosenWindow && transcript.selection.isEmpty() && chosen.isEmpty() && !chosen.isUnread) {
        transcript.since = m_choiceTime; // the user's clicks until then have chosen the place
        transcript.lastMove = lastMoveAt(*m_chosenTarget, transcript.page);
        transcript.textBefore = {};
    }
    if (!stop.stop_requested())
        co_await answer(std::move(transcript), std::move(place));
}

void Dictation::startRecording()
{
    const QString language = spokenLanguage();
    if (!SpeechRecognizer::shared().knows(language)) {
        m_recordingProblem = explainUnknownLanguage(language);
        return;
    }
    RecordingOverlayController& overlay = RecordingOverlayController::shared();
    m_recording = std::make_unique<VoiceRecording>(language, SpeechRecognizer::End::onRequest);
    connect(m_recording.get(), &VoiceRecording::levelChanged, &overlay, &RecordingOverlayController::setLevel);
    connect(m_recording.get(), &VoiceRecording::heard, this, [this](const QString& text) {
        noteText(text);
        if (!text.isEmpty())
            lockTarget();
    });
    connect(m_recording.get(), &VoiceRecording::obstacleChanged, &overlay, &RecordingOverlayController::showProblem);
    connect(m_recording.get(), &VoiceRecording::failed, this, [this, &overlay](const QString& message) {
        logLine(u"❌ Dictation failed: "_s + message);
        m_recordingProblem = message;
        if (m_state == State::speaking)
            overlay.showProblem(message);
    });
    connect(m_recording.get(), &VoiceRecording::ended, this, [this](const QString& text) {
        noteText(text);
        m_recording.release()->deleteLater(); // the recording is still emitting this signal
        if (m_state == State::released)
            m_ended(true);
    });
}

void Dictation::noteText(const QString& text)
{
    m_text = text;
    if (isSpeaking())
        RecordingOverlayController::shared().updateTranscription(text);
    else
        Q_EMIT progressed();
}

bool Dictation::isWorking() const
{
    const bool hasFailed = !m_recordingProblem.isEmpty() && m_text.isEmpty();
    return m_state == State::answering || (m_state == State::released && !hasFailed && !m_mayBeShortcut);
}

void Dictation::beginSpeaking()
{
    m_state = State::speaking;
    Attention::noteDictation();
    RecordingOverlayController& overlay = RecordingOverlayController::shared();
    overlay.showOverlay(m_recording && m_recording->isMicrophoneOn());
    if (m_recordingProblem.isEmpty())
        Q_EMIT started();
    else
        overlay.showProblem(m_recordingProblem);
}

void Dictation::lockTarget()
{
    if (!std::exchange(m_isChoosing, false))
        return;
    m_choiceTime = std::chrono::steady_clock::now();
    m_chosenTarget = Workspace::shared().frontmostApplication();
    // Some window managers don't activate a window that is clicked while the chord is held. The user wants the window
    // that they touched last.
    auto latest = m_startTime;
    for (const Application& shown : Workspace::shared().shownApplications()) {
        const auto touched = Pasteboard::shared().lastTouched(shown, false);
        if (touched > latest) {
            latest = touched;
            m_chosenTarget = shown;
        }
    }
}

void Dictation::release(std::chrono::steady_clock::time_point moment)
{
    if (m_state != State::undecided && m_state != State::speaking)
        return;
    if (moment - m_startTime < minHoldTime) // some users switch their keyboard layout with these keys
        return cancel();
    if (m_state == State::undecided)
        beginSpeaking();
    finish();
}

void Dictation::noteOtherKey()
{
    if (m_state > State::speaking)
        return;
    m_isChoosing = m_text.isEmpty();
    // On a busy computer, a quick shortcut's key may have been pressed before this dictation existed.
    const auto start = m_state == State::undecided ? m_startTime - minHoldTime : m_startTime;
    const bool isClick = KeyWatcher::shared().lastTyped() < start;
    m_isClicked = m_isClicked || isClick;
    if (isClick || std::chrono::steady_clock::now() - m_startTime >= maxShortcutTime)
        return;
    if (m_state == State::undecided)
        return cancel();
    m_mayBeShortcut = true;
    finish();
}

void Dictation::finish()
{
    lockTarget();
    m_state = State::released;
    m_releaseTime = std::chrono::steady_clock::now();
    Attention::noteDictationEnd(m_chosenTarget ? m_chosenTarget : m_target);
    Q_EMIT progressed();
    if (m_recording)
        m_recording->finish();
    else // if the microphone fails, the recording ends before the user releases the chord
        m_ended(true);
}

void Dictation::reportFailure()
{
    if (!m_recordingProblem.isEmpty() && !m_mayBeShortcut)
        Q_EMIT failed(m_recordingProblem, !m_text.isEmpty());
}

Task<> Dictation::answer(Transcript transcript, Task<OneAtATime::Turn> place)
{
    m_state = State::answering;
    noteText(transcript.text);
    return PasteManager::shared().processAndPasteText(std::move(transcript), m_stop.get_token(), std::move(place));
}

void Dictation::cancel()
{
    m_recording.reset(); // end it right away, so that the next dictation gets none of its words
    m_stop.request_stop();
    m_ended(false);
    if (m_state == State::released)
        saveWords();
    m_state = State::canceled;
    Q_EMIT progressed();
}

void Dictation::saveWords()
{
    if (m_state < State::answering && !m_text.isEmpty()) // otherwise, they're already there
        Q_EMIT PasteManager::shared().heard({.text = m_text, .target = m_chosenTarget ? m_chosenTarget : m_target});
}
