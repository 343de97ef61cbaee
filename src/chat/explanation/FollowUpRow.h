#pragma once

#include <QWidget>

class Button;
class QLineEdit;
class Spinner;
class VoiceInputButton;
class WaitingLabel;

/// The field for typing or dictating the next question.
class FollowUpRow : public QWidget
{
    Q_OBJECT

public:
    FollowUpRow();

    /// While an answer is on its way, the next question can be typed, but not sent.
    void showLoading(bool isLoading);
    /// Prepares the row for the next explanation. Selects what the user has typed, instead of throwing it away.
    void resume();
    /// Puts back a question that wasn't sent, unless the user has already started another one.
    void putBack(const QString& question);

Q_SIGNALS:
    void asked(const QString& question);

private:
    void send();
    void showPlaceholder();

    QLineEdit* m_input;
    VoiceInputButton* m_voice;
    Button* m_send;
    Spinner* m_spinner;
    WaitingLabel* m_waiting;
    QString m_question; ///< the question that is being answered
};
