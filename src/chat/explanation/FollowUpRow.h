#pragma once

#include <QWidget>

class Button;
class QLineEdit;
class Spinner;
class VoiceInputButton;
class WaitingLabel;

/// The line in which the next question is written or spoken.
class FollowUpRow : public QWidget
{
    Q_OBJECT

public:
    FollowUpRow();

    /// While an answer is on its way its question stays, and can't be changed.
    void showLoading(bool isLoading);
    void clear();

Q_SIGNALS:
    void asked(const QString& question);

private:
    void send();

    QLineEdit* m_input;
    VoiceInputButton* m_voice;
    Button* m_send;
    Spinner* m_spinner;
    WaitingLabel* m_waiting;
};
