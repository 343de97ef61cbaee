/*
 * Decides what the dictation overlay shows and for how long. A recording runs from showOverlay
 * through updateTranscription and setLevel to showUnfinished, which switches to the processing
 * stage. Outcomes and offers then stay until m_hideTimer calls showNext, which returns to the
 * unfinished words or hides the overlay. The code compares stages with < and relies on their order
 * in the enum: those before processing are recording, and those from complete on are messages.
 */
#include "dictation/overlay/RecordingOverlayController.h"

#include "platform/PointerWatcher.h"
#include "ui/labels/WaitReason.h"
#include "ui/windows/QuestionWindow.h"

#include <QGuiApplication>
#include <QWindow>

RecordingOverlayController& RecordingOverlayController::shared()
{
    // Never deleted, because static objects are destroyed after main, when the QApplication that
    // the window needs is usually gone.
    static auto* const instance = new RecordingOverlayController;
    return *instance;
}

RecordingOverlayController::RecordingOverlayController(std::chrono::milliseconds second) : m_second(second)
{
    // With a second of 1000 ms, the countdown starts 1500 ms after the last words, and the silent
    // stage follows 3 seconds later.
    m_silenceTimer.setInterval(second * 3 / 2);
    connect(&m_silenceTimer, &QTimer::timeout, this, [this] {
        m_secondsLeft = 3;
        m_window->setCountdown(m_secondsLeft);
        m_countdownTimer.start();
        enter(Stage::countdown);
    });
    m_countdownTimer.setInterval(second);
    connect(&m_countdownTimer, &QTimer::timeout, this, &RecordingOverlayController::countDown);
    connect(&m_hideTimer, &QTimer::timeout, this, &RecordingOverlayController::showNext);
    connect(&m_nextKey, &NextKey::pressed, this, &RecordingOverlayController::moveAside);
    connect(&PointerWatcher::shared(), &PointerWatcher::pressed, this, [this] {
        // A press on one of the overlay's own buttons must not move that button away from the
        // pointer.
        if (m_window && !m_window->hasButtonAt(PointerWatcher::shared().position()))
            moveAside();
    });
    connect(&TopQuestions::shared(), &TopQuestions::opened, this, [this] {
        // Places the overlay again, so that it makes room for the new question.
        if (isShown() && m_stage < Stage::complete && !m_hasMovedAside)
            m_window->appear();
        keepAside();
    });
    connect(&WaitReason::shared(), &WaitReason::changed, this, [this] {
        // The stage can only be processing after enter was called, so the window exists here.
        if (m_stage == Stage::processing)
            m_window->showStage(m_stage);
    });
    // Queued, because a window that is closing still counts as open when this signal is emitted.
    connect(
        qApp, &QGuiApplication::focusWindowChanged, this,
        [this](const QWindow* window) {
            // There's no focus window when the focus has left the application. Then the overlay
            // isn't moved aside for the first time, only kept off other windows.
            if (window)
                moveAside();
            keepAside();
        },
        Qt::QueuedConnection);
}

RecordingOverlayWindow& RecordingOverlayController::window()
{
    if (!m_window) {
        m_window = std::make_unique<RecordingOverlayWindow>();
        connect(m_window.get(), &RecordingOverlayWindow::cancelled, this, [this] {
            // While recording or processing, the button cancels the dictation, and the receiver
            // has to call showUnfinished. Later, it only closes the message and declines the
            // offer.
            if (m_stage < Stage::complete)
                return Q_EMIT cancelled();
            m_acceptOffer = {};
            showNext();
        });
        connect(m_window.get(), &RecordingOverlayWindow::offerAccepted, this, [this] {
            hideOverlay();
            // Emptied before the call, so that an offer made by the callback itself isn't lost.
            std::exchange(m_acceptOffer, {})();
        });
    }
    return *m_window;
}

void RecordingOverlayController::showOverlay(bool isMicrophoneOn)
{
    // Otherwise, the hide timer of an earlier message could close the overlay during the new
    // recording.
    stopTimers();
    appear();
    enter(isMicrophoneOn ? Stage::listening : Stage::starting);
}

void RecordingOverlayController::appear()
{
    // This also creates the window if necessary, so it has to come before any use of m_window.
    clear();
    m_hasMovedAside = false;
    m_window->appear();
}

void RecordingOverlayController::clear()
{
    m_acceptOffer = {};
    window().setOffer({});
    m_window->setNote({});
    m_window->setTranscription({});
}

void RecordingOverlayController::updateTranscription(const QString& text)
{
    if (!isRecording())
        return;
    // Empty text also ends the wait for silence, but doesn't start a new one.
    m_silenceTimer.stop();
    if (text.isEmpty())
        return;
    m_window->setTranscription(text);
    if (m_stage == Stage::unheard)
        return;
    // Words during the countdown don't interrupt it. They restart the silence timer, which
    // countDown checks at zero. If that timer runs out first, the countdown begins again at 3.
    if (!m_countdownTimer.isActive())
        enter(Stage::heard);
    m_silenceTimer.start();
}

void RecordingOverlayController::setLevel(double level)
{
    if (!isRecording())
        return;
    m_window->setLevel(level);
    if (m_stage == Stage::starting)
        enter(Stage::listening);
}

void RecordingOverlayController::showProblem(const QString& message)
{
    if (!isRecording())
        return;
    // A countdown that continued would replace the problem with another stage.
    stopTimers();
    m_window->setProblem(message);
    enter(message.isEmpty() ? Stage::listening : Stage::unheard);
}

void RecordingOverlayController::showUnfinished(std::optional<QString> words)
{
    m_unfinished = std::move(words);
    // A plain "done" gives way to the next words at once. A note or an offer stays until its time
    // is up, and showNext then picks up the words stored here.
    const bool isOnlyDone = m_stage == Stage::complete && !m_acceptOffer && !window().hasNote();
    if (!isShown() || m_stage < Stage::complete || (isOnlyDone && m_unfinished))
        showNext();
}

void RecordingOverlayController::showNext()
{
    if (!m_unfinished)
        return hideOverlay();
    // A visible overlay keeps its place and only loses its old texts.
    if (isShown())
        clear();
    else
        appear();
    m_window->setTranscription(*m_unfinished);
    stopTimers();
    enter(Stage::processing);
    // Has to follow stopTimers, which cancels the wait for a key.
    m_nextKey.await();
}

void RecordingOverlayController::moveAside()
{
    if (!isShown() || m_stage != Stage::processing)
        return;
    m_nextKey.cancel();
    m_hasMovedAside = true;
    m_window->showAside();
}

void RecordingOverlayController::showComplete(const QString& words)
{
    // The overlay may already show other words, and those aren't done yet.
    if (!isShown() || m_stage != Stage::processing || m_unfinished != words)
        return;
    stopTimers();
    enter(Stage::complete);
    m_hideTimer.start(m_second / 2);
}

void RecordingOverlayController::showOutcome(Stage stage, const QString& note)
{
    if (isRecording()) // the user has already begun the next dictation
        return;
    if (!isShown())
        appear();
    m_window->setNote(note);
    stopTimers();
    enter(stage);
    // Comes after the note and the stage are set, because the place depends on the size of the
    // card.
    m_window->showAside();
    m_hideTimer.start(m_second * (stage == Stage::verbatim && note.isEmpty() ? 2 : 10));
}

void RecordingOverlayController::showOffer(const QString& text, const QString& buttonText, std::function<void()> accept)
{
    if (isRecording())
        return;
    m_offeredText = text;
    m_offerTime = QDateTime::currentDateTimeUtc();
    m_acceptOffer = std::move(accept);
    // Has to be set before the stage is entered, because showStage decides whether the button is
    // visible.
    window().setOffer(buttonText);
    if (!isShown() || m_stage == Stage::nothingHeard) // the note is about an earlier request
        m_window->setNote({});
    m_window->setTranscription(text);
    repeatOffer(text, m_offerTime);
}

// Hiding the overlay keeps the offer and its texts, so they can be shown again. For a request made
// 5 seconds before its offer, that works until 120 seconds after the request, or 115 after the
// offer.
void RecordingOverlayController::repeatOffer(const QString& text, const QDateTime& requestTime)
{
    // The same words at a later time are a new request. After two minutes, the user has probably moved on.
    const bool isSameRequest = text == m_offeredText && requestTime <= m_offerTime &&
                               requestTime.addDuration(m_second * 120) > QDateTime::currentDateTimeUtc();
    if (!m_acceptOffer || !isSameRequest)
        return;
    stopTimers();
    const bool isOutcome = m_stage == Stage::complete || m_stage == Stage::verbatim;
    // If the overlay still shows how these same words ended, that message stays, and the button is
    // added to it.
    enter(isShown() && isOutcome && m_unfinished == text ? m_stage : Stage::offer);
    m_window->showAside();
    // A chat may have just opened, and the window manager may still have to place it.
    callAfter(m_second / 4, m_window.get(), [this] { keepAside(); });
    m_hideTimer.start(m_second * 10);
}

void RecordingOverlayController::keepAside()
{
    // Without the check for isShown, this would reopen an overlay that has been closed.
    if (isShown() && (m_hasMovedAside || m_acceptOffer || m_window->hasNote() || m_stage == Stage::doubt))
        m_window->showAside();
}

void RecordingOverlayController::hideOverlay()
{
    stopTimers();
    if (m_window)
        m_window->hide();
}

void RecordingOverlayController::enter(Stage stage)
{
    // The window must exist. Callers either create it first or run only once it has been shown.
    m_stage = stage;
    m_window->showStage(stage);
}

void RecordingOverlayController::stopTimers()
{
    for (QTimer* timer : std::initializer_list<QTimer*>{&m_silenceTimer, &m_countdownTimer, &m_hideTimer})
        timer->stop();
    m_nextKey.cancel();
}

void RecordingOverlayController::countDown()
{
    m_window->setCountdown(--m_secondsLeft);
    if (m_secondsLeft > 0)
        return;
    m_countdownTimer.stop();
    // If the user has continued to speak, don't tell them to stop.
    enter(m_silenceTimer.isActive() ? Stage::heard : Stage::silent);
}
