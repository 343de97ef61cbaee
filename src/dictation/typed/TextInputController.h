#pragma once

#include "base/Task.h"

/// Lets the user type what they would otherwise say, and hands it on as a transcript.
class TextInputController : public QObject
{
    Q_OBJECT

public:
    static TextInputController& shared();

    /// Reads what is selected in the application in front, then opens the panel. Ends the command before it, unless
    /// that has been submitted.
    void showTextInput();
    /// Whether a command has been submitted and is neither answered nor cancelled.
    bool isProcessing() const;

Q_SIGNALS:
    void commandEnded();

private:
    Task<> takeCommand(Task<> keyboardIsBack, std::stop_source source);

    std::stop_source m_current; ///< of the command that is being typed
    QList<std::stop_source> m_submitted;
};
