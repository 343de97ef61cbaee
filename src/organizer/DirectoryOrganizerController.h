#pragma once

#include "base/Task.h"

class OrganizerRun;

/// Tidies a folder by a plan that the user approves, one run at a time.
class DirectoryOrganizerController : public QObject
{
    Q_OBJECT

public:
    static DirectoryOrganizerController& shared();

    /// Begins a run by asking for the folder; while there is one, shows that.
    void startOrganize();
    bool isRunning() const { return m_run; }

    /// Cancels the run and waits for the file in hand.
    Task<> shutDown();

Q_SIGNALS:
    void runEnded();

private:
    Task<> organize();

    OrganizerRun* m_run = nullptr; ///< lives in `organize`
};
