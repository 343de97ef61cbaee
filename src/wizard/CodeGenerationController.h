#pragma once

#include "base/Task.h"

#include <QPointer>

class CodeGenerationWindowController;

/// Opens the wizard. There's only one window at a time; each project gets a new one.
class CodeGenerationController
{
public:
    /// How long the beta notice waits for the window to become active.
    static constexpr std::chrono::milliseconds activationTimeout{500};

    static CodeGenerationController& shared();

    /// Opens the wizard or brings it to the front. `autoSelectScript` switches to the pages for a script. `description`
    /// says what to generate. If the current project already has a description, the new one waits until that project is
    /// done. Without a description, the user can continue where they left off.
    void showCodeGenerationWindow(QString description = {}, bool autoSelectScript = true);
    /// The descriptions of the projects that aren't done yet, starting with the current one.
    QStringList unfinishedDescriptions() const;
    /// Call this at startup. The next window that opens without a description gets the one that was left when Quorin
    /// quit.
    void resume(const QString& description) { m_abandonedDescription = description; }
    /// Stops a run, and waits for its tools to end.
    Task<> shutDown();

private:
    void endProject();

    QPointer<CodeGenerationWindowController> m_window;
    QStringList m_nextDescriptions; ///< of projects that wait for the current one
    QString m_abandonedDescription; ///< from the last window that was closed before a run
};
