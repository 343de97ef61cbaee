#pragma once

#include "base/Task.h"

#include <QPointer>

class CodeGenerationWindowController;

/// Opens the wizard. There's only one window at a time; each project gets a new one.
class CodeGenerationController
{
public:
    static constexpr std::chrono::milliseconds activationTimeout{500}; ///< how long a notice waits for the window

    static CodeGenerationController& shared();

    /// Opens the wizard or brings it to the front. `autoSelectScript` switches to the pages for a script. `sentence`
    /// becomes the project's description. If the current project already has a description, `sentence` waits until that
    /// project is done. Without a sentence, the user can continue where they left off.
    void showCodeGenerationWindow(QString sentence = {}, bool autoSelectScript = true);
    /// The descriptions of the projects that aren't done yet, starting with the current one.
    QStringList unfinishedDescriptions() const;
    /// Call this at startup. The next window without a sentence gets the description that was left when Quorin quit.
    void resume(const QString& description) { m_abandonedDescription = description; }
    /// Stops a run, and waits for its tools to end.
    Task<> shutDown();

private:
    void endProject();

    QPointer<CodeGenerationWindowController> m_window;
    QStringList m_waiting;          ///< the sentences for the next projects
    QString m_abandonedDescription; ///< from the last window that was closed before a run
};
