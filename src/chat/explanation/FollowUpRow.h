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

    /// While an answer is on its way, the next question can be written, but not sent.
    void showLoading(bool isLoading);
    void clear();
    /// A question that wasn't sent comes back, unless another one has been begun.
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
    QString m_question; ///< that is being answered
};
