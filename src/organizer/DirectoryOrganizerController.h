#pragma once

#include "base/Task.h"

#include <QHash>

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
    /// The new paths by the old ones. For a duplicate that went to the trash it is that of its original.
    void filesMoved(const QHash<QString, QString>& newPaths);

private:
    Task<> organize();

    OrganizerRun* m_run = nullptr; ///< lives in `organize`
};
