#pragma once

#include "base/Task.h"
#include "dictation/overlay/RecordingOverlayWindow.h"
#include "ui/windows/NextKey.h"

#include <functional>
#include <memory>
#include <optional>
#include <QDateTime>
#include <QTimer>

/// Shows the user what happens to their dictation: that Quorin is listening, what it has heard, that it's working, and
/// that it's done. What's being said now comes first, then messages about what has been answered, and then the oldest
/// words that aren't finished.
class RecordingOverlayController : public QObject
{
    Q_OBJECT

public:
    using Stage = RecordingOverlayWindow::Stage;

    static RecordingOverlayController& shared();
    /// All delays are multiples of `second`, so that tests can shorten them.
    explicit RecordingOverlayController(std::chrono::milliseconds second = std::chrono::seconds(1));

    /// Call this when a recording starts. Unless `isMicrophoneOn`, the overlay asks the user to wait until the first
    /// `setLevel`, which means that the microphone works.
    void showOverlay(bool isMicrophoneOn = true);
    /// Shows all text that has been heard so far in this recording.
    void updateTranscription(const QString& text);
    /// Sets how loudly the user is speaking, from 0 to 1.
    void setLevel(double level);
    /// Says that the user can't be heard, and why. An empty string means that they can be heard again.
    void showProblem(const QString& message);
    /// Call this when the recording has ended, and whenever the oldest unfinished words change. Says that Quorin is
    /// working on them, and moves out of the way when the user types or clicks. If there are none, the overlay closes.
    void showUnfinished(std::optional<QString> words);
    /// If the overlay shows these words, says that they're done, and closes after a moment.
    void showComplete(const QString& words);
    /// For a few seconds, says how a request has ended, with a note about something that the user may not have wanted.
    void showOutcome(Stage stage, const QString& note = {});
    /// For a few seconds, shows a button for something else that the user may have meant.
    void showOffer(const QString& text, const QString& buttonText, std::function<void()> accept);
    /// Shows the last offer again, if it was for this request and the user has neither accepted nor declined it.
    void repeatOffer(const QString& text, const QDateTime& requestTime);
    void hideOverlay();

Q_SIGNALS:
    /// The user wants to cancel the dictation that the overlay shows. Call `showUnfinished` afterward.
    void cancelled();

private:
    bool isShown() const { return m_window && m_window->isVisible(); }
    bool isRecording() const { return isShown() && m_stage < Stage::processing; }
    RecordingOverlayWindow& window();
    void appear();
    void clear();
    /// Shows the unfinished words or, if there are none, hides the overlay.
    void showNext();
    /// Moves the overlay out of the way, because the user is doing other work in the meantime.
    void moveAside();
    /// If the overlay has moved out of the way, keeps it off a window that has opened since, or hides it if a question
    /// needs the space.
    void keepAside();
    void enter(Stage stage);
    void stopTimers();
    void countDown();

    const std::chrono::milliseconds m_second;
    std::unique_ptr<RecordingOverlayWindow> m_window;
    Stage m_stage = Stage::listening;
    std::optional<QString> m_unfinished; ///< the oldest words that aren't finished. They're empty until they're heard
    bool m_hasMovedAside = false;
    int m_secondsLeft = 0;
    QString m_offeredText;
    QDateTime m_offerTime;
    std::function<void()> m_acceptOffer;
    SingleShotTimer m_silenceTimer;
    QTimer m_countdownTimer;
    SingleShotTimer m_hideTimer;
    NextKey m_nextKey;
};
