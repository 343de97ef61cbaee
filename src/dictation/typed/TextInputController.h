#pragma once

#include "base/Task.h"

class TextInputWindow;

/// Lets the user type what they would otherwise say, and hands it on as a transcript.
class TextInputController : public QObject
{
    Q_OBJECT

public:
    static TextInputController& shared();

    /// Reads what is selected in the application in front, then opens the panel. Ends the command before it.
    void showTextInput();
    /// Whether a command has been submitted and is neither answered nor cancelled.
    bool isProcessing() const { return m_submitted == m_current && !m_current.stop_requested(); }

Q_SIGNALS:
    void commandEnded();

private:
    TextInputWindow& window();
    Task<> takeCommand(Task<> keyboardIsBack, std::stop_source source);

    TextInputWindow* m_window = nullptr; ///< made when it is first wanted
    std::stop_source m_current;          ///< of the newest command
    std::optional<std::stop_source> m_submitted;
};
