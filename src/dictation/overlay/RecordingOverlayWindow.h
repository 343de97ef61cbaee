#pragma once

#include "ui/DynamicBackgroundView.h"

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
        starting,
        listening,
        heard,
        countdown,
        silent,
        unheard,
        processing,
        refusing,
        complete,
        verbatim,
        nothingHeard,
        doubt,
        offer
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
    void setOffer(const QString& choice);

    /// Shows the window where the user is looking, but not on top of a question.
    void appear();
    /// Shows the window where it isn't in the way, or hides it if there's no such place.
    void showAside();
    bool hasButtonAt(QPoint place) const { return buttons().contains(mapFromGlobal(place)); }

Q_SIGNALS:
    void cancelled();
    void offerAccepted();

private:
    QLayout* newHeader();
    void fit();
    QRegion buttons() const;
    void takeClicks();

    DynamicBackgroundView* m_picture;
    SymbolView* m_symbol;
    Label* m_countdown;
    Spinner* m_spinner;
    Label* m_status;
    Label* m_instruction;
    AudioLevelView* m_level;
    Button* m_offer;
    QToolButton* m_cancel;
    Label* m_note;
    Label* m_transcription;
    QString m_problem;
    bool m_isNew = false; ///< a click may still be meant for the window below
};
