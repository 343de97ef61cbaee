#pragma once

#include "dictation/overlay/RecordingOverlayWindow.h"
#include "ui/windows/NextKey.h"

#include <functional>
#include <memory>
#include <QDateTime>
#include <QTimer>

/// Shows the user what becomes of their dictation: that Quorin listens, what it has heard, that it works, that it is
/// done. After `hideOverlay` or a cancel only `showOverlay`, `showRefusal` and `showOffer` show it again.
class RecordingOverlayController : public QObject
{
    Q_OBJECT

public:
    static RecordingOverlayController& shared();
    /// All its waits are made of this second.
    explicit RecordingOverlayController(std::chrono::milliseconds second = std::chrono::seconds(1));

    /// A recording starts. The user is asked to wait until the microphone is heard, now or with the first `setLevel`.
    void showOverlay(bool isHearing = true);
    /// All that was heard so far.
    void updateTranscription(const QString& text);
    /// How loud the user speaks, from 0 to 1.
    void setLevel(double level);
    /// Says that the user isn't heard, and why; with an empty text, that they are again.
    void showProblem(const QString& message);
    /// Steps aside when the user types or clicks.
    void showProcessing();
    /// Says that nothing is recorded, since another request is being answered. `endRefusal` goes back to what was
    /// shown.
    void showRefusal();
    void endRefusal();
    /// Says that it is done, and goes away by itself.
    void showComplete();
    /// Says that it is done, and for some seconds what the user may not have wanted. Without a text, forgets the last
    /// one.
    void showNote(const QString& note);
    /// For some seconds, tells how to paste a text that may stand nowhere.
    void showDoubt();
    /// For some seconds, has a button for what the user may have meant instead.
    void showOffer(const QString& words, const QString& choice, std::function<void()> take);
    /// The same again, if it was for the request of that time and the user has neither taken nor declined it.
    void renewOffer(const QString& words, const QDateTime& asked);
    void hideOverlay();
    /// Hides it, unless it will go away by itself.
    void endProcessing();

Q_SIGNALS:
    /// The user wants none of it. The overlay is hidden already.
    void cancelled();

private:
    using Stage = RecordingOverlayWindow::Stage;

    bool isShown() const { return m_window && m_window->isVisible(); }
    bool isRecording() const { return isShown() && m_stage < Stage::processing; }
    RecordingOverlayWindow& window();
    void appear();
    /// The user goes on with other work while theirs is done.
    void stepAside();
    /// Once it has stepped aside: moves it off a window that has opened below it, or hides it where a question needs
    /// the room.
    void keepAside();
    void enter(Stage stage);
    void stopTimers();
    void countDown();

    const std::chrono::milliseconds m_second;
    std::unique_ptr<RecordingOverlayWindow> m_window;
    Stage m_stage = Stage::listening;
    bool m_isOnlyRefusing = false; ///< and wasn't shown before
    bool m_isAside = false;
    int m_secondsLeft = 0;
    QString m_offeredFor;
    QDateTime m_offeredAt;
    std::function<void()> m_offered;
    QTimer m_silence;
    QTimer m_countdown;
    QTimer m_farewell;
    NextKey m_nextKey;
};
