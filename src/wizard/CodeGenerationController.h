#pragma once

#include "base/Task.h"

#include <QPointer>

class CodeGenerationWindowController;

/// The way into the wizard. There is one window at a time, and a new one for each order.
class CodeGenerationController
{
public:
    static constexpr std::chrono::milliseconds placingLimit{500}; ///< for which the first notice waits for the window

    static CodeGenerationController& shared();

    /// Opens the wizard or brings it forward, with `autoSelectScript` on the pages of a script. The sentence that asked
    /// for it fills an empty description, or waits until the order on display is done.
    void showCodeGenerationWindow(QString sentence = {}, bool autoSelectScript = true);
    /// Stops a run that goes on, and waits for its tools.
    Task<> shutDown();

private:
    void endOrder();

    QPointer<CodeGenerationWindowController> m_window;
    QStringList m_waiting; ///< the sentences of further orders
};
