#pragma once

#include "base/Task.h"

/// Lets the user type a request instead of speaking it, and passes it on as a transcript.
class TextInputController : public QObject
{
    Q_OBJECT

public:
    static TextInputController& shared();

    /// Reads the selected text in the active application, and then opens the panel. Cancels the previous command if it
    /// hasn't been submitted yet.
    void showTextInput();

Q_SIGNALS:
    void commandEnded();

private:
    Task<> takeCommand(Task<> focusReturned, std::stop_source source);

    std::stop_source m_currentCommand; ///< stops the typed request that is being carried out
};
