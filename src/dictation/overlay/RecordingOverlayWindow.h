#pragma once

#include "ui/DynamicBackgroundView.h"

class Animation;
class AudioLevelView;
class Button;
class Label;
class QToolButton;
class Spinner;
class SymbolView;

/// A small card on top of all windows. Never takes the keyboard focus, and only its buttons can be clicked.
class RecordingOverlayWindow : public DynamicBackgroundView
{
    Q_OBJECT

public:
    enum class Stage {
        starting, ///< the microphone isn't ready yet
        listening,
        heard,     ///< some words were heard, and the user may continue
        countdown, ///< the user has paused
        silent,    ///< the pause was long, so the user should release the keys
        unheard,   ///< something keeps the user from being heard
        processing,
        complete,
        verbatim,     ///< the words were pasted as they were heard
        nothingHeard, ///< the dictation ended without any words
        doubt,        ///< the pasted text may not have shown up anywhere
        offer,        ///< the words may have been meant for something else
    };

    RecordingOverlayWindow();

    void showStage(Stage stage);
    void setTranscription(const QString& text);
    void setCountdown(int seconds);
    void setLevel(double level);
    /// Why the user can't be heard, which is shown in the stage `unheard`.
    void setProblem(const QString& message) { m_problem = message; }
    void setNote(const QString& note);
    bool hasNote() const;
    /// The text of the button in the stages from `complete` on. If it's empty, there's no button.
    void setOffer(const QString& buttonText);

    /// Shows the window where the user is looking, but not on top of a question.
    void appear();
    /// Shows the window where it isn't in the way, or hides it if there's no such place.
    void showAside();
    bool hasButtonAt(QPoint position) const { return buttons().contains(mapFromGlobal(position)); }

Q_SIGNALS:
    void cancelled();
    void offerAccepted();

private:
    QLayout* newHeader();
    void showOnTop();
    void fitHeight();
    QRegion buttons() const;
    void updateClickableArea();

    DynamicBackgroundView* m_picture;
    SymbolView* m_microphone; ///< visible while Quorin is listening
    SymbolView* m_symbolView; ///< for all other stages
    Label* m_countdown;
    Animation* m_bounce; ///< for each number of the countdown
    Spinner* m_spinner;
    Label* m_status;
    Label* m_instruction;
    AudioLevelView* m_levelView;
    Button* m_offerButton;
    QToolButton* m_cancelButton;
    Label* m_note;
    Label* m_transcription;
    QString m_problem;
    bool m_ignoresClicks = false; ///< a click may still be meant for the window below
};
